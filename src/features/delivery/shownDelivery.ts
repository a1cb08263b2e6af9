/*
 * Gives a document's screen the state and the actions of its delivery. The computed values start
 * from `stored`, the delivery inside the loaded detail, while the company and the area are looked
 * up beside it. Editing, subscribing and cancelling go to the server and then reload the detail,
 * from which the computed values follow, so no action writes to `stored` itself. `discard` is
 * shared by cancelling and by the question before a revoke.
 */
import { computed } from 'vue'
import { getDeliveryCompany, saveOrderDelivery } from '@/domain/documents/delivery/api'
import {
  areasFor,
  keepBothDeliveries,
  openDeliveryWindow,
  reloadDeliveryCompany,
} from '@/domain/documents/delivery/deliveries'
import { showDeliveryTraces } from '@/domain/documents/delivery/traces'
import { type Delivery, DeliveryServiceType } from '@/domain/documents/delivery/types'
import { useBesides } from '@/domain/documents/detail/useBesides'
import type { SavedDocument, ShownDocument } from '@/domain/documents/detail/useShownDocument'
import {
  type DeliveryPolicy,
  getSaleOrderDeliveryParams,
  isSubscribed,
  recipientAreaIds,
  SELF_PICK_UP,
  withCompany,
} from '@/domain/documents/rules/delivery'
import { eOrderFastPrint } from '@/domain/printing/parcels/parcelPrints'
import type { SheetReceiver } from '@/domain/printing/parcels/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { isRequestFailure } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { cityOnce } from '@/foundation/core/places/addressTexts'
import { getAreaByCode } from '@/foundation/core/places/areas'
import {
  checkRight,
  markStale,
  showChoice,
  showConfirm,
  toastShow,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'
import { bluetoothForExpress, deliveryMoreOperation, goDeliveryService } from './documentWaybill'
import { spell } from './sheets/receivers'
import { NOT_AUTHORISED, offerAuthorisation, subscription } from './subscription'
import { discardWaybill, findExpressOrder } from './waybillApi'

interface DeliveredDocument extends SavedDocument {
  order: SavedDocument['order'] & { clientId?: number }
  orderDelivery?: Delivery
  expressInfo?: { printCounts?: number | string | null }
}

interface DeliveryHost {
  policy: DeliveryPolicy
  /** Who may change the delivery. */
  editRight: Right
  /** Its kind has no express order, and so no waybill to subscribe. */
  withoutWaybill?: boolean
}

/**
 * Read by `autoSubscribeQuery` alone, which also asks that the delivery be one with a waybill.
 */
const subscribesWithStoreOut = remembered('autoSubscribe', {
  for: 'device',
  as: ['true', 'false'],
  usual: true,
})

/** The delivery of a booked document, for a `DeliveryCard`. */
export function useShownDelivery(
  { ordersSn, detail, isRevoked, readAgain }: ShownDocument<DeliveredDocument>,
  { policy, editRight, withoutWaybill }: DeliveryHost,
) {
  // The fallback spares the code below a missing delivery: a document without one is handled as
  // `SELF_PICK_UP`.
  const stored = computed(() => detail.data.value?.orderDelivery ?? SELF_PICK_UP)
  // Without a `deliveryId` the lookup gives false and no company is requested. The area below does
  // the same without a province.
  const company = useBesides(
    stored,
    ({ deliveryId }) => !!deliveryId && getDeliveryCompany(deliveryId),
  )
  const area = useBesides(stored, (delivery) => {
    return !!delivery.recipientProvincesId && getAreaByCode(recipientAreaIds(delivery))
  })
  // The found company may still belong to an earlier delivery, so the ids are compared before
  // mixing the two. With `deliveryId` 7 stored and company 5 found, the stored delivery is shown
  // unchanged.
  const delivery = computed((): Delivery => {
    const found = company.data.value
    const isItsOwn = found && found.id === stored.value.deliveryId
    return isItsOwn ? { ...stored.value, ...withCompany(stored.value, found) } : stored.value
  })
  // Says only that the delivery is of the waybill kind, not that a number was issued.
  // `settleBeforeRevoke` therefore asks `isSubscribed` as well.
  const hasWaybill = computed(
    () => !withoutWaybill && stored.value.deliveryType === DeliveryServiceType.cainiao,
  )

  // The count may come as text: "2" gives 2, while null, a missing field or unreadable text gives
  // 0.
  const printCounts = computed(() => Number(detail.data.value?.expressInfo?.printCounts) || 0)
  // `lookAgain` in `waybillApi` marks these stale after a failed request, which brings the detail
  // up to date here.
  useScreen().onStale('expressOrders', detail.reload)

  async function edit() {
    // `opened` is what the user sees at the start. It is kept so that `save` can compare against
    // it later.
    const opened = await whileHere(reloadDeliveryCompany(stored.value))
    const changed = await openDeliveryWindow({
      policy,
      delivery: opened,
      clientId: detail.data.value?.order.clientId,
      async save(edited, ticket) {
        // The document is read again at the moment of saving, because the delivery may have
        // changed while the window was open. The merge gets the present state, the state at
        // opening and the edited one, so it can tell the user's own changes from those made
        // meanwhile.
        const { orderDelivery = SELF_PICK_UP } = await readAgain()
        const whole = await keepBothDeliveries(orderDelivery, opened, edited)
        // The areas are looked up for the merged delivery, not the edited one, since the address
        // may come from either side.
        const sent = getSaleOrderDeliveryParams(await areasFor(whole), whole)
        await saveOrderDelivery(ordersSn, sent, ticket)
        markStale('documents')
      },
    })
    if (changed) toastShow('保存成功', { duration: 'short' })
    // Runs even if nothing was saved, as the detail may have grown old behind the window.
    await detail.reload()
  }

  async function subscribe() {
    if (!checkRight('expressOrderEdit')) return
    const buttons = ['取消', '继续订阅'] as const
    if (isRevoked.value && !(await showConfirm('该单据已撤销，是否继续订阅？', { buttons }))) return
    // The server is asked for the order instead of relying on `stored`, which may be out of date.
    // If none is found, `orderSn` stays undefined and `subscription` tells the user so.
    const { orderSn, deliverySn } = (await whileHere(findExpressOrder(ordersSn))) ?? {}
    // A colleague, or a tap whose answer was lost, has been first.
    if (deliverySn) return withSpinner(detail.reload())
    const { deliveryId, deliveryCompany } = delivery.value
    // Passed on for the offer of authorisation, which opens the company's editor. Until the
    // company is known, its id alone has to do.
    const deliveryCompanies = deliveryCompany ?? { id: deliveryId ?? undefined }
    // A failure has already been told inside `subscription`, so only a number leads to a reload.
    if (await subscription({ orderSn, deliveryCompanies })) await withSpinner(detail.reload())
  }

  /** Gives the company, and why the number could not be given up, if so. */
  async function discard() {
    // Taken before the reload below, since the number may be gone from `stored` afterwards.
    const { deliveryId, deliverySn } = stored.value
    const carrier = deliveryId ? await getDeliveryCompany(deliveryId) : undefined
    // A failed request becomes an undefined reply, so the steps below still run and find out what
    // happened. Any other error goes on to the caller.
    const reply = await discardWaybill(deliverySn ?? '', carrier?.cainiaoCode ?? '').catch(
      (error: unknown) => (isRequestFailure(error) ? undefined : Promise.reject(error)),
    )
    // A lost answer may hide a success too.
    markStale('documents')
    // Must be awaited before the next line, which looks at `stored` again to see whether the
    // number has gone.
    await detail.reload()
    // Either sign is enough: the reply names a courier number, or the reloaded delivery has none
    // left. After a lost answer `reply` is undefined, yet a vanished number still counts as done.
    const isDone = reply?.object?.courierNo || !stored.value.deliverySn
    return { carrier, problem: isDone ? undefined : reply?.content || '取消订阅失败' }
  }

  async function cancel() {
    const { carrier, problem } = await withSpinner(discard())
    // The text is compared as a whole, so any other wording ends up in the toast.
    if (problem === NOT_AUTHORISED.cancelling)
      await offerAuthorisation({ deliveryCompanies: carrier })
    else toastShow(problem ?? '取消订阅成功')
  }

  async function printSheet(receiver?: Omit<SheetReceiver, 'address'>) {
    // Without a receiver the document's number is all that is passed on. Otherwise the address is
    // spelled out from the stored areas and `toPoint`.
    if (!receiver) return bluetoothForExpress(ordersSn)
    const { toPoint } = stored.value
    const address = await whileHere(spell(recipientAreaIds(stored.value), toPoint))
    return bluetoothForExpress(ordersSn, undefined, [{ ...receiver, address }])
  }

  /** Asks what becomes of a subscribed waybill, and tells whether the revoke goes on. */
  async function settleBeforeRevoke(): Promise<boolean> {
    // With no subscribed waybill there is nothing to settle, and the revoke goes on unasked.
    if (!hasWaybill.value || !isSubscribed(stored.value)) return true
    const question =
      printCounts.value > 0
        ? '快递单已打印,是否取消订阅再撤销？'
        : '单据关联物流信息已订阅，是否取消订阅再撤销？'
    const answer = await showChoice(question, ['取消', '仅撤销', '取消订阅并撤销'])
    // Answers count from 1 in the order of the buttons: 2 revokes and leaves the waybill alone, 3
    // goes on to give it up first, and anything else stops the revoke.
    if (answer !== 3) return answer === 2
    const { problem } = await withSpinner(discard())
    // A number that could not be given up does not block the revoke for good; the user sees the
    // reason and decides.
    return !problem || showConfirm(problem, { buttons: ['取消', '继续撤销'], danger: true })
  }

  return {
    delivery,
    areaText: computed(
      () => (stored.value.recipientProvincesId && cityOnce(area.data.value?.join(''))) || '',
    ),
    hasWaybill,
    mayEdit: computed(() => !isRevoked.value && getUserAccResource(editRight)),
    edit,
    subscribe,
    hasExpressOrder: computed(() => !withoutWaybill && !!stored.value.deliveryId),
    printCounts,
    fastPrint: () => eOrderFastPrint(ordersSn),
    // `cancel` is handed over as a callback, so its toast and its reload stay here.
    showWaybillMenu: () => deliveryMoreOperation(ordersSn, cancel),
    openExpressOrders: () => goDeliveryService(ordersSn, stored.value),
    /** For the document's menu. One that is no sale or return names its sheet's receiver. */
    printItem: (receiver?: Omit<SheetReceiver, 'address'>): MenuItem => ({
      text: hasWaybill.value ? '电子面单打印' : '快递单打印',
      icon: 'logistics',
      // The kind of print is chosen at the tap, whereas the text above is fixed when the item is
      // built.
      run: () =>
        hasWaybill.value ? bluetoothForExpress(ordersSn, stored.value) : printSheet(receiver),
    }),
    trace: () => showDeliveryTraces(stored.value),
    settleBeforeRevoke,
    /** What a store-out says so that the waybill is subscribed with it. */
    autoSubscribeQuery: () =>
      hasWaybill.value && subscribesWithStoreOut.value ? { enableAutoSubscribe: 1 } : {},
  }
}

export type ShownDelivery = ReturnType<typeof useShownDelivery>
