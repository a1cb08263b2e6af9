import { setting } from '@/domain/company/settings'
import { findClient } from '@/features/clients/api'
import { AppContext } from '@/foundation/core/appContext'
import { RequestError, unlessFailed } from '@/foundation/core/http'
import { showAlert } from '@/foundation/platform'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { add } from '@/foundation/core/numbers/exact'
import { getStorageLocationsByGoodsSnList } from '@/domain/goods/api/locations'
import { addOneOf } from '@/domain/lines/takeGoods'
import { LineStore } from '@/domain/lines/store/lineStore'
import { createLineBatches } from '@/domain/lines/useLineBatches'
import { quantitiesOf } from '@/domain/lines/rules/savedLines'
import type { OrderLine } from '@/domain/lines/rules/types'
import { SELF_PICK_UP } from '@/domain/documents/rules/delivery'
import { getOrder, getServerTime, ORDER_PICTURE_PATHS, validateOrderEdit } from '../api'
import { linesOfOrder, stockHeldBy } from '../rules/orderLines'
import { promotionsOfOrder } from '../rules/promotions'
import type { SaleEditParams } from '../additions'
import { isFromShop, paymentsOf } from '../rules/savedOrders'
import { setClient } from '../linePolicy'
import type { CopyOrder, OrderDetail, OrderHeader, SaleClient, SaleOrder } from '../types'
import { ORDER_STATE } from '@/domain/documents/types'
import type { Backup } from '@/domain/documents/editor/backup'
import { dayOfCorrection } from '@/domain/documents/editor/businessDate'
import {
  depotOf,
  loadLines,
  loadUnchanged,
  requireDraft,
  restoredHeader,
  tellOfFinerFigures,
} from '@/domain/documents/editor/openingSteps'
import { storedPictures } from '@/domain/documents/picturesApi'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import {
  type CombinedPay,
  isCollected,
  newPayment,
  staysAsIs,
  totalPaid,
} from '@/domain/documents/rules/payments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { storedWipeZero } from '@/domain/documents/rules/wipeZero'
import { isCurrentNumber } from '@/domain/documents/settings'
import { saleRounding } from '../settings'
import { clientByName } from '../orderClient/clientByName'
import { ANONYMOUS_CLIENT, getClientFacts } from '../orderClient/clientFacts'
import type { SaleBackup, SaleOpening } from '../saleEdit/types'
import type { OrderKind } from '../orderKinds'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import type { LastChoices } from '@/domain/documents/editor/lastChoices'

/** All in which the openings of the editors with a client differ. */
export interface OpeningPlan {
  kind: OrderKind
  /** For a saved order also by what it was saved with. */
  policy(saved?: OrderDetail): LinePolicy
  lastChoices: LastChoices
  getLists(): Promise<SaleOpening['lists']>
  /** Whom a new order starts with, unless it is given a client. */
  getDefaultClient?(): Promise<SaleClient | undefined>
}

/** An opening before its lines were put into a store and its client was looked up. */
type Sketch = Omit<SaleOpening, 'lists' | 'store' | 'clientFacts'> & {
  policy: LinePolicy
  lines: readonly OrderLine[]
  /** They take the client's prices, as if they had just been picked. */
  areUnpriced?: boolean
}

const clientOfOrder = ({ clientId, clientName = '' }: Partial<OrderHeader>): SaleClient =>
  clientId ? { val: clientId, text: clientName } : ANONYMOUS_CLIENT

/** What was agreed beside the goods of an order that was paid so. */
function termsOf(order: SaleOrder, payments: readonly CombinedPay[]) {
  const { otherCost, otherAccountItemId, otherAccountItemName: name, pickUpTime } = order
  return {
    otherCost,
    otherAccountItem: otherAccountItemId ? { id: otherAccountItemId, name } : undefined,
    wipeZero: storedWipeZero(order, saleRounding(payments)),
    pickUpTime: pickUpTime || undefined,
  }
}

function sketchOfNew(
  { kind, policy }: OpeningPlan,
  { copyOrder }: SaleEditParams,
  lines: readonly OrderLine[],
  now: number,
): Omit<Sketch, 'saleClient'> {
  const { depotId, remark = '', orderFrom, ...sold } = copyOrder?.order ?? {}
  const hasAgreedPrices = copyOrder?.orderType === 'quotation'
  const takesOtherPrices = orderFrom !== undefined || hasAgreedPrices
  // What comes back lessens the figures of who sold it, and what corrects a sale takes its place in them.
  const { salerId, salerName } = kind.isReturn || copyOrder?.corrected ? sold : {}
  return {
    policy: policy(),
    lines: takesOtherPrices ? lines.map((line) => ({ ...line, notRefreshPrice: false })) : lines,
    areUnpriced: orderFrom !== undefined,
    hasAgreedPrices,
    salerName,
    header: {
      depotId,
      remark,
      salerId: salerId || AppContext.mainUserInfo?.id,
      businessTime: now,
      followsClock: true,
      otherCost: 0,
    },
    promotions: {},
    pictures: [],
    payments: [],
    isUnsaved: lines.length > 0,
  }
}

/**
 * A sale that takes the place of a revoked one is settled as that was, on its day: the money lies in that day's
 * drawer. What is asked for anew is received today.
 */
function sketchOfCorrection(
  sketch: Omit<Sketch, 'saleClient'>,
  { order, saleCombinedPays }: NonNullable<CopyOrder['corrected']>,
  now: number,
): Omit<Sketch, 'saleClient'> {
  const payments = paymentsOf(order, saleCombinedPays)
  const due = getTotalAmount(order)
  const header = { ...sketch.header, ...termsOf(order, payments) }
  // What came by itself went back by itself, and what nobody tells of is unknown. The till asks for all that is due.
  const isPaidByHand = order.alreadyPaid !== undefined && !payments.some(staysAsIs)
  const isAskedAnew = sketch.policy.picker.isClassic && totalPaid(payments) < due
  if (!isPaidByHand || isAskedAnew) return { ...sketch, header, due }
  const paidBefore = payments.length > 0 ? payments : [newPayment(undefined)]
  return {
    ...sketch,
    header: { ...header, ...dayOfCorrection(order, now) },
    payments: paidBefore.map((payment) => ({ ...payment, combinedSn: '' })),
    due,
  }
}

async function sketchOfSaved(plan: OpeningPlan, detail: OrderDetail, now: number): Promise<Sketch> {
  const { order } = detail
  const { depotId, salerId, remark } = order
  const payments = paymentsOf(order, detail.saleCombinedPays)
  const movesToToday = order.state === ORDER_STATE.draft && setting('autoRefreshDateSwitch')
  const policy = plan.policy(detail)
  return {
    policy,
    lines: linesOfOrder(detail, policy),
    saleClient: clientOfOrder(order),
    header: {
      depotId,
      salerId,
      remark,
      ...termsOf(order, payments),
      businessTime: (!movesToToday && order.businessTime) || now,
    },
    promotions: promotionsOfOrder(order),
    pictures: (await unlessFailed(storedPictures(ORDER_PICTURE_PATHS, order.id).list())) ?? [],
    payments,
    due: getTotalAmount(order),
    delivery: detail.orderDelivery ?? SELF_PICK_UP,
    storedDelivery: detail.orderDelivery,
    saved: order,
    salerName: order.salerName,
    hasAgreedPrices: isFromShop(order),
    booked:
      order.state === ORDER_STATE.sold
        ? {
            order,
            partyId: order.clientId,
            depotName: order.depotName,
            paid: totalPaid(detail.saleCombinedPays),
            paidFromBalance: totalPaid(detail.saleCombinedPays.filter(isFromBalance)),
            leftOpen: add(order.receiptRemain, order.receiptFinished),
            receiptFinished: order.receiptFinished,
            held: stockHeldBy(detail, isCurrentNumber()),
          }
        : undefined,
    isUnsaved: false,
  }
}

async function getEditableOrder(
  { kind }: OpeningPlan,
  ordersSn: string,
  isOrderEdit = false,
): Promise<OrderDetail> {
  const [detail, check] = await Promise.all([
    getOrder(ordersSn, kind.itemType),
    isOrderEdit ? validateOrderEdit(ordersSn) : undefined,
  ])
  if (check && !check.allowed) throw new RequestError('refused', { message: check.message })
  if (!check) requireDraft(detail.order.state, kind)
  // A change sends the payments anew, and would take back one that was not loaded.
  if (check && detail.order.alreadyPaid === undefined) {
    await showAlert('没有读到这张单的收款记录，保存前请核对实收金额。')
  }
  return detail
}

/** Copied lines name the places in the warehouse that they came from. An order can do without. */
async function withStorageLocations(lines: readonly OrderLine[], depotId: number | undefined) {
  if (lines.length === 0) return lines
  const goodsSns = uniqueArray(lines.map(({ goodsSn }) => goodsSn))
  const found = await unlessFailed(getStorageLocationsByGoodsSnList(goodsSns))
  const here = (found ?? []).filter(({ storehouseId }) => storehouseId === depotId)
  const names = new Map(here.map((row) => [row.goodsSn, row.storageLocationNames.join()]))
  return lines.map((line) => ({ ...line, storageLocationName: names.get(line.goodsSn) ?? '' }))
}

async function open(
  plan: OpeningPlan,
  { policy, lines, areUnpriced, ...sketch }: Sketch,
  lists: SaleOpening['lists'],
): Promise<SaleOpening> {
  const { saleClient, saved } = sketch
  const { depotId, keepsDepot } = depotOf(sketch, lists.allDept, plan.lastChoices)

  const store = new LineStore(policy)
  const context = { partyId: saleClient.val, storehouseId: depotId, ordersSn: saved?.ordersSn }
  const kept = policy.isSaleSetGift ? lines : lines.map((line) => ({ ...line, isGift: 0 as const }))
  const loaded = saved ? kept : await withStorageLocations(kept, depotId)
  await loadLines({ store, context }, loaded)
  if (!keepsDepot) store.leaveWarehouse()
  // Before the editor compares: a batch that nobody chose is no change to ask about on leaving.
  if (saved) await createLineBatches({ store, context: () => context }).giveDefaultBatches()
  const clientFacts = await getClientFacts(saleClient.val, store, {
    ordersSn: saved?.ordersSn,
    running: lists.running,
    // Points that pay for an order already are measured against those that she has.
    canLackStanding: !sketch.promotions.pointCash,
  })
  setClient(store, clientFacts.terms, clientFacts.offers, areUnpriced)
  if (sketch.hasAgreedPrices && !saved) store.keepAgreedPrices()
  return { ...sketch, header: { ...sketch.header, depotId }, lists, store, clientFacts }
}

/** A remembered client may have been deleted since. The order then opens without her. */
async function ifStillOnFile(client = ANONYMOUS_CLIENT): Promise<SaleClient> {
  return client.val === 0 || (await findClient(client.val)) ? client : ANONYMOUS_CLIENT
}

/** Whom a new order starts with. A quotation may be made out to somebody who was not on file. */
async function clientOfNew(
  plan: OpeningPlan,
  { saleClient, copyOrder }: SaleEditParams,
): Promise<SaleClient> {
  if (saleClient) return saleClient
  if (!copyOrder) return ifStillOnFile(await plan.getDefaultClient?.())
  const { clientId, clientName } = copyOrder.order
  const isOnlyNamed = copyOrder.orderType === 'quotation' && !clientId && clientName
  return isOnlyNamed ? clientByName(clientName) : clientOfOrder(copyOrder.order)
}

/** An order that was opened from a goods item starts with one of it. */
async function withGoods(
  opening: SaleOpening,
  { goodsId, formPage }: SaleEditParams,
): Promise<SaleOpening> {
  if (!goodsId) return opening
  const { store, saleClient, header } = opening
  const context = { partyId: saleClient.val, storehouseId: header.depotId }
  const goodsSn = await addOneOf({ store, context }, goodsId)
  const isFound = formPage === 'eventmenu.searchResult'
  return { ...opening, isUnsaved: true, goodsToShow: isFound ? goodsSn : undefined }
}

/** That of the backup, unless it has moved on without its order: a waybill is subscribed, a receiver corrected. */
function deliveryOfBackup({ own, saved }: Backup<SaleBackup>, stored: Sketch['delivery']) {
  const { id, optimisticLockVersion } = stored ?? {}
  const isCurrent = !saved || own.delivery?.optimisticLockVersion === optimisticLockVersion
  return isCurrent && own.delivery ? { ...own.delivery, id, optimisticLockVersion } : stored
}

/** Gives nothing for changes to an order that has moved on: as a new order they would sell twice. */
export async function openClientBackup(
  plan: OpeningPlan,
  backup: Backup<SaleBackup>,
  { lists }: SaleOpening,
): Promise<SaleOpening | undefined> {
  const now = await getServerTime()
  const load = (ordersSn: string) => getOrder(ordersSn, plan.kind.itemType)
  const found = backup.saved && (await loadUnchanged(plan.kind, backup.saved, load))
  if (backup.saved && !found) return undefined
  const detail = found && 'orderGood' in found ? found : undefined
  const base: Omit<Sketch, 'saleClient'> = detail
    ? await sketchOfSaved(plan, detail, now)
    : {
        ...sketchOfNew(plan, {}, [], now),
        saved: found?.order,
        delivery: found && backup.own.delivery,
      }
  const saleClient = await ifStillOnFile(backup.own.saleClient)
  const isSameClient = saleClient.val === backup.own.saleClient.val
  const hasMoney = base.booked !== undefined || isFromShop(base.saved)
  // Money may have come since the backup was written.
  const hasCollected = !base.booked && base.payments.some(isCollected)
  const { payments = [], due } = backup.paying ?? {}
  const keptPayments = isSameClient || hasMoney ? [...payments] : []
  const sketch: Sketch = {
    ...base,
    saleClient,
    promotions: isSameClient ? backup.own.promotions : {},
    delivery: isSameClient ? deliveryOfBackup(backup, base.delivery) : base.delivery,
    payments: hasCollected ? base.payments : keptPayments,
    paying: isSameClient && !hasCollected ? backup.paying : undefined,
    due,
    lines: backup.goodsGroup,
    header: restoredHeader(backup, now),
    pictures: detail ? base.pictures : backup.pictures,
    isUnsaved: true,
  }
  tellOfFinerFigures([{ trueAmount: due }], sketch.policy)
  return open(plan, sketch, lists)
}

/** The saved order that the params name, or else a new one with these lines. */
export async function openClientOrder(
  plan: OpeningPlan,
  params: SaleEditParams,
  copiedLines: readonly OrderLine[],
): Promise<SaleOpening> {
  const [lists, now, detail] = await Promise.all([
    plan.getLists(),
    getServerTime(),
    params.ordersSn ? getEditableOrder(plan, params.ordersSn, params.isOrderEdit) : undefined,
  ])
  if (detail) {
    const { otherCost, wipeZero } = detail.order
    const sketch = await sketchOfSaved(plan, detail, now)
    const charges = [{ trueAmount: otherCost }, { trueAmount: wipeZero }]
    tellOfFinerFigures([...detail.orderGood, ...charges], sketch.policy)
    return open(plan, sketch, lists)
  }
  const { goodsGroup = [], corrected } = params.copyOrder ?? {}
  const asNew = sketchOfNew(plan, params, copiedLines, now)
  const sketch = corrected ? sketchOfCorrection(asNew, corrected, now) : asNew
  const saleClient = await clientOfNew(plan, params)
  const opening = await open(plan, { ...sketch, saleClient }, lists)
  tellOfFinerFigures(sketch.areUnpriced ? quantitiesOf(goodsGroup) : goodsGroup, sketch.policy)
  return withGoods(opening, params)
}
