import { setting } from '@/domain/company/settings'
import { computed, ref, shallowRef, watch } from 'vue'
import { toClientChoice } from '@/features/clients/api'
import { checkAccessByClientName } from '@/features/clients/searchApi'
import { pickClient } from '@/features/clients/pickers/clients'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { isRefused, unlessFailed } from '@/foundation/core/http'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import {
  checkRight,
  go,
  markStale,
  showConfirm,
  toastShow,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { isAsQuoted, refreshClient, setClient } from '../linePolicy'
import { keepsItsPrice } from '../rules/pricing'
import { isFromShop } from '../rules/savedOrders'
import type { SaleClient } from '../types'
import { newClient, reportRefusedName } from './clientByName'
import {
  ANONYMOUS_CLIENT,
  type ClientFacts,
  getClientFacts,
  getClientStanding,
  NO_CLIENT_FACTS,
} from './clientFacts'
import { pickSaler } from '@/domain/company/pickers/salers'
import type { EditedDocument } from '@/domain/documents/editor/types'
import type { FreshPrice } from '@/domain/lines/store/lineStore'
import type { ClientOpening } from './types'
import { useClientSuggestions } from './useClientSuggestions'

const confirmRefreshClientPrice = () =>
  showConfirm('客户重新做了选择，是否需要重新刷新明细价格等信息？', {
    buttons: ['保留当前', '刷新价格'],
  })

/**
 * Finds the client whom a typed name means, or nobody for a new one. A refusal is shown as an
 * alert. It is told the order's present client, and whether the search has listed anybody.
 */
export type NameCheck = (
  name: string,
  field: { clientId: number; isListed: boolean },
) => Promise<SaleClient | undefined>

/** She gets her record when the order is saved. */
export const isNew = ({ val, text }: SaleClient) => val === 0 && text !== ''

/** The order changes hands in one step, once all about the new client has arrived, or not at all. */
export function useOrderClient(
  { opening, store, header, saved, log }: EditedDocument<ClientOpening>,
  findByName: NameCheck = checkAccessByClientName,
) {
  const saleClient = shallowRef(opening.saleClient)
  const facts = shallowRef(opening.clientFacts)
  /** What the field shows while the user types. Otherwise it shows the order's client. */
  const typedName = ref<string>()
  const suggestions = useClientSuggestions(typedName)
  let latestChange = 0
  let nameCheck: Promise<boolean> | undefined
  let isLeavingToCreate = false

  const salerName = computed(
    () =>
      opening.lists.allSaler.find(({ val }) => val === header.salerId)?.text ?? opening.salerName,
  )

  async function chooseSaler() {
    const chosen = await pickSaler({ selectedId: header.salerId })
    if (chosen) header.salerId = chosen.val
  }

  function changeClientSaler(ownerId = AppContext.mainUserInfo?.id) {
    if (!setting('saleSelectClientBelongSaler')) return
    if (opening.lists.allSaler.some(({ val }) => val === ownerId)) header.salerId = ownerId
  }

  /** Without `freshPrice` the lines that are there keep their prices. */
  function takeFacts(found: ClientFacts, freshPrice: FreshPrice) {
    const { discount, clientPointDiscount } = facts.value.terms
    setClient(store, found.terms, found.offers, freshPrice)
    const areAllFresh = freshPrice === true
    // Any other discount of a shop order is a promotion's. Taken into the price, it would be hers from then on.
    const ofFormerClient = [100, discount, clientPointDiscount]
    if (opening.hasAgreedPrices && !areAllFresh)
      store.keepAgreedPrices(
        (line) => !isFromShop(opening.saved) || ofFormerClient.includes(line.discount),
      )
    facts.value = found
    if (!areAllFresh || !store.lines.some(keepsItsPrice)) return
    const others = store.lines.every(keepsItsPrice) ? '' : '，其余已刷新'
    toastShow(`原单带入的商品保持原价${others}`)
  }

  async function selectClient({ val, text, cellphone }: SaleClient): Promise<void> {
    const client = { val, text, cellphone }
    const change = ++latestChange
    typedName.value = undefined
    if (val !== saleClient.value.val) {
      // What is scanned into an empty order while her prices are on their way is meant for her.
      const isEmpty = store.sums.lineCount === 0
      // Nobody is asked about one who is new: what the former client is charged for as usual is priced anew.
      const freshPrice =
        isEmpty || (isNew(client) ? isAsQuoted(store) : await confirmRefreshClientPrice())
      // At the till, a client's prices are not for a walk-in: keeping them keeps the client.
      if (!freshPrice && text === '' && store.policy.picker.isClassic) return
      const found = await withSpinner(
        getClientFacts(val, store, { ordersSn: saved.value?.ordersSn }),
      )
      if (change !== latestChange) return
      takeFacts(found, freshPrice)
    }
    saleClient.value = client
    log('选择客户', { clientId: val })
  }

  async function takeTapped(client: SaleClient) {
    await selectClient(client)
    if (client.val > 0) changeClientSaler(facts.value.record?.userId || undefined)
  }

  async function chooseClient() {
    await takeTypedName()
    const client = await pickClient({
      type: 'sale',
      anonymous: true,
      selectedId: isNew(saleClient.value) ? undefined : saleClient.value.val,
    })
    if (client) await (client.isClick ? takeTapped(client) : selectClient(client))
  }

  /** The typed name goes along to the client editor, and stays in the field: she may not save it there. */
  async function createClient() {
    isLeavingToCreate = true
    await go('eventmenu.clientEdit', {
      name: typedName.value?.trim(),
      onSaved: (client) => selectClient(toClientChoice(client)),
    }).finally(() => (isLeavingToCreate = false))
  }

  /** Where her mobile number is missing. A client who is not on file yet gets her record now. */
  function completePhone() {
    const { val, text } = saleClient.value
    const toast = '权限不足，请联系贵公司负责人进行授权！'
    if (!checkRight(val > 0 ? 'clientEdit' : 'clientAdd', { toast })) return undefined
    if (val > 0) return go('eventmenu.clientEdit', { id: val })
    return go('eventmenu.clientEdit', {
      name: text,
      onSaved: (client) => selectClient(toClientChoice(client)),
    })
  }

  async function selectNoClient(name: string) {
    await selectClient(newClient(name))
    changeClientSaler()
    toastShow('新客户，保存单据后将自动加入客户管理')
  }

  async function isExistClient(typed: string): Promise<boolean> {
    const name = typed.trim()
    let isNobodys = false
    /** What the name leads to, once it has left the field. */
    let change: number | undefined
    try {
      const onFile = name
        ? await findByName(name, {
            clientId: saleClient.value.val,
            isListed: suggestions.clients.value.length > 0,
          })
        : ANONYMOUS_CLIENT
      const client = onFile ?? suggestions.named(name)
      if (typedName.value !== typed) return false
      isNobodys = !client
      change = latestChange + 1
      await (client ? selectClient(client) : selectNoClient(name))
      // Who keeps the prices may have kept the former client with them, and must see it before she sells.
      return saleClient.value.text === (client?.text ?? name)
    } catch (error) {
      // Who was meant may exist all the same, and her goods must not go on the former client's account.
      // Where nobody could tell, the name stays, and the save looks it up again.
      const isChanging = typedName.value === undefined && latestChange === change
      if (typedName.value === typed || isChanging)
        typedName.value = isRefused(error) ? (isNobodys ? undefined : '') : typed
      await reportRefusedName(error)
      return false
    }
  }

  /** Settles what stands in the field, and tells whether the order now has the client so named. */
  async function takeTypedName(): Promise<boolean> {
    if (isLeavingToCreate) return false
    if (typedName.value?.trim() === saleClient.value.text) typedName.value = undefined
    if (typedName.value !== undefined) {
      nameCheck ??= isExistClient(typedName.value).finally(() => (nameCheck = undefined))
    }
    return nameCheck ?? true
  }

  const screen = useScreen()
  screen.onReturn(takeTypedName)
  screen.on('refreshClinentChoosed', (deletedId) => {
    if (deletedId !== saleClient.value.val) return
    latestChange++
    saleClient.value = ANONYMOUS_CLIENT
    const terms = { clientId: 0, activityId: facts.value.terms.activityId }
    facts.value = { ...NO_CLIENT_FACTS, terms }
    setClient(store, terms)
  })
  function takeStanding(standing: Partial<ClientFacts>) {
    if (!standing.record) return
    facts.value = { ...facts.value, ...standing }
    saleClient.value = toClientChoice(standing.record)
  }
  async function refreshStanding() {
    const { val } = saleClient.value
    const standing = await getClientStanding(val)
    if (val === saleClient.value.val) takeStanding(standing)
  }
  screen.onStale(['clients', 'balances'], refreshStanding)

  /** With her points rule and the running discount too. */
  async function refreshFacts() {
    const { val } = saleClient.value
    const found = await getClientFacts(val, store, { ordersSn: saved.value?.ordersSn })
    if (val !== saleClient.value.val) return
    refreshClient(store, found.terms, found.offers)
    takeStanding(found)
  }

  // Discounts mostly begin and end at midnight, over which an order may wait for its first goods.
  watch(
    () => dateFormat(header.businessTime, DATE),
    () => store.sums.lineCount === 0 && unlessFailed(refreshFacts()),
  )

  /** A save has put the new client on file. */
  function takeCreated(val: number) {
    if (!isNew(saleClient.value)) return
    saleClient.value = { ...saleClient.value, val }
    facts.value = { ...facts.value, terms: { ...facts.value.terms, clientId: val } }
    setClient(store, facts.value.terms)
    markStale('clients')
  }

  return {
    saleClient,
    facts,
    /** The client as the payments see her. */
    party: () => ({
      id: saleClient.value.val,
      name: saleClient.value.text,
      banlance: facts.value.banlance,
    }),
    salerName,
    chooseSaler,
    typedName,
    suggestions,
    mayCreateClient: getUserAccResource('clientAdd'),
    createClient,
    completePhone,
    isNewClient: computed(() => isNew(saleClient.value)),
    chooseClient,
    takeTapped,
    takeTypedName,
    takeCreated,
    takeStanding,
    refreshStanding,
    refreshFacts,
    clearClient: () => selectClient(ANONYMOUS_CLIENT),
  }
}

export type OrderClient = ReturnType<typeof useOrderClient>
