import { computed, onScopeDispose, ref, type Ref } from 'vue'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { useWindow } from '@/foundation/platform'
import { onKeyboardCode } from '@/foundation/platform/keyboard/keyboardWedge'
import { numberText, rangeProblem, typedValue } from '../numbers/typedNumber'
import { getKeyBoardStatus, setKeyBoardStatus } from './keyBoardStatus'
import { keyModels, keyOfKeyboard, pressKey } from './keys'

export interface KeypadOptions {
  title?: string
  /** Shown greyed until something is entered, and answered when nothing is. */
  value?: number | null
  /** What an emptied figure counts as. Without it, emptying is giving up. */
  emptied?: number
  /** The company's price precision unless given. 0 gives the keys for whole numbers. */
  places?: number
  negative?: boolean
  min?: number
  max?: number
  /** Shown after the number: "%", "箱". */
  unit?: string
  /** A line below the number, such as the stock at hand. */
  hint?: string
  /** "确定" unless given. */
  confirmText?: string
  /** Answers why a value is refused. The keypad then stays open. */
  rule?: (value: number) => string | false | undefined
  /**
   * For figures that count without "确定", such as a line's: the back button and a tap beside the keypad
   * take what was typed, and only "取消" and the cross drop it.
   */
  takesOnBack?: boolean
  /** Hears the value after every key, and the initial one again when the user gives up. */
  onInput?: (value: number | undefined) => void
}

export function useKeypad(
  options: KeypadOptions,
  root: Readonly<Ref<HTMLElement | null>>,
  answer: (value?: number) => void,
) {
  const { beforeDismiss } = useWindow()
  const format = {
    places: options.places ?? ServerConfig.pricePrecision,
    negative: options.negative,
  }
  const initial = options.value ?? undefined
  const text = ref<string>()
  const value = computed(() =>
    text.value === undefined ? initial : (typedValue(text.value) ?? options.emptied),
  )
  /** What "确定" gives while no text stands there. */
  const greyed = computed(() => numberText(value.value ?? initial))
  const problem = ref<string | false>()
  const usesPhoneKeyboard = ref(getKeyBoardStatus())

  function enter(entered?: string) {
    text.value = entered
    problem.value = undefined
    options.onInput?.(value.value)
  }

  const press = (key: string) => enter(pressKey(text.value, key, format, value.value))

  function cancel() {
    if (text.value !== undefined) options.onInput?.(initial)
    answer()
  }

  function commit() {
    if (value.value === undefined) return cancel()
    problem.value = rangeProblem(value.value, options) ?? options.rule?.(value.value)
    if (!problem.value) answer(value.value)
  }

  function switchKeyBoard() {
    usesPhoneKeyboard.value = !usesPhoneKeyboard.value
    setKeyBoardStatus(usesPhoneKeyboard.value)
  }

  const isCovered = () => !root.value || root.value.closest('[aria-hidden="true"]')

  // A scanner that poses as a keyboard would enter its code as the number, and confirm it.
  let textBeforeCode: string | undefined
  const releaseScanner = onKeyboardCode({
    keyUse: () => (isCovered() ? 'unwanted' : 'shared'),
    onFirstKey: () => (textBeforeCode = text.value),
    hear() {
      enter(textBeforeCode)
      problem.value = '条码不会填入这里，请先完成输入'
    },
  })
  onScopeDispose(releaseScanner)

  // Enter confirms, also after a key was clicked, unless the user has walked to a button.
  let hasTabbed = false

  function onKeyDown(event: KeyboardEvent) {
    if (isCovered() || event.ctrlKey || event.metaKey) return
    const key = usesPhoneKeyboard.value ? undefined : keyOfKeyboard(event.key)
    const isOnReachedButton = hasTabbed && event.target instanceof HTMLButtonElement
    hasTabbed = event.key === 'Tab' || (hasTabbed && !key)
    if (key) press(key)
    else if (event.key === 'Enter' && !isOnReachedButton) commit()
    else return
    event.preventDefault()
    event.stopPropagation()
  }

  document.addEventListener('keydown', onKeyDown, true)
  onScopeDispose(() => document.removeEventListener('keydown', onKeyDown, true))
  beforeDismiss(async () => {
    if (options.takesOnBack && text.value !== undefined) commit()
    else cancel()
    return false
  })

  const keys = format.places > 0 ? keyModels.PLUS : keyModels.SIMPLE
  return {
    format,
    keys,
    text,
    greyed,
    problem,
    usesPhoneKeyboard,
    enter,
    press,
    commit,
    cancel,
    switchKeyBoard,
  }
}
