/*
 * Gives the second app's pages their shared state, storage, account items and price texts, and
 * ties registrations and popups to the life of a component. State flows one way through a popup:
 * the owner passes `show` down, and a wish to close goes up as an event that the owner has to act
 * on.
 */
import {
  type Component,
  computed,
  defineComponent,
  h,
  onMounted,
  onScopeDispose,
  type PropType,
  reactive,
  resolveDynamicComponent,
  watch,
} from 'vue'
import { diraServices, type Envelope } from '@/foundation/core/http'
import { HttpActionConstant } from '@/foundation/core/http/httpActionConstant'
import { localStore, sessionStore } from '@/foundation/core/keyValueStore'
import { type Numeric, toFixed } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { onBackButton, Priority } from '@/foundation/platform'

// What the second app offers to its pages.

export const commonStore = reactive({ showStore: '当前库存' })

/**
 * Puts a prefix before each key, so that "sort" is stored as "$SUB_sort" and cannot overwrite the
 * main app's "sort". The store's functions are taken out of it and called without it, so they must
 * not rely on `this`.
 */
const prefixed = ({ get, set, remove }: typeof localStore) => ({
  get: (key: string) => get(`$SUB_${key}`),
  set: (key: string, text: string) => set(`$SUB_${key}`, text),
  remove: (key: string) => remove(`$SUB_${key}`),
})

export const subStorage = { local: prefixed(localStore), session: prefixed(sessionStore) }

export const getAllAccountItem = () =>
  diraServices.get<Envelope<unknown>>(HttpActionConstant.ALLACCOUNTITEM)

/**
 * The precision is read at each call, so a changed configuration applies from the next price on.
 */
export const formatPrice = (price: Numeric) => toFixed(price, ServerConfig.pricePrecision)

/** The owner's `show`, as a value that can be written. */
function useShow(props: { show: boolean }, emit: (event: 'update:show', show: boolean) => void) {
  // Writing only emits. The value read stays the same until the owner passes a new `show`.
  return computed({ get: () => props.show, set: (show) => emit('update:show', show) })
}

/** Keeps something registered from when the component is shown until it goes. */
export function useRegistration<Entry>(register: (entry: Entry) => () => void, entry: Entry): void {
  // Stays undefined if the component goes before it was mounted; then there is nothing to remove.
  let remove: (() => void) | undefined
  onMounted(() => (remove = register(entry)))
  onScopeDispose(() => remove?.())
}

/** Any popup, which the back button closes while it is shown. */
export const PopupWrapper = defineComponent({
  props: {
    show: Boolean,
    name: { type: [String, Object] as PropType<string | Component>, required: true },
  },
  emits: ['update:show'],
  setup(props, { emit, slots }) {
    const show = useShow(props, emit)
    const close = () => (show.value = false)
    // The cleanup takes the back button's handler away as soon as `show` changes or the component
    // goes, so a hidden popup never swallows a press. `immediate` covers a popup that is shown
    // from the start.
    watch(
      show,
      (isShown, _, onCleanup) => isShown && onCleanup(onBackButton(Priority.window, close)),
      {
        immediate: true,
      },
    )

    function passUp(change: unknown) {
      const target = change instanceof Event ? (change.target as HTMLInputElement | null) : null
      emit('update:show', target?.value)
    }

    // A text as `name` is looked up among the registered components, while a component is used as
    // it is. The slots are handed through unchanged.
    return () =>
      h(
        resolveDynamicComponent(props.name) as Component,
        { show: show.value, 'onUpdate:show': passUp },
        slots,
      )
  },
})
