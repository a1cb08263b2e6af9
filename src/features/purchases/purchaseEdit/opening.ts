/*
 * Gathers all that the purchase editor starts from: header, supplier, payments, pictures, the
 * lists to choose from and a store filled with lines. A request is first turned into a sketch with
 * plain lines, in one of three ways: from a saved draft, from a revoked order to be corrected, or
 * as a new order that may copy another. The sketch then passes through one last step, which
 * settles the depot, sets the pricing and loads the lines. Unsaved changes from a backup make a
 * sketch of their own and take the same last step. For goods that go back, the money of their
 * purchase is fetched along the way, since the amount let off depends on it.
 */
import { getAccountFinder, getAccounts } from '@/domain/accounts/api'
import { getStorehouses } from '@/domain/company/api'
import { setting } from '@/domain/company/settings'
import type { Backup } from '@/domain/documents/editor/backup'
import { dayOfCorrection } from '@/domain/documents/editor/businessDate'
import type { EditedHeader } from '@/domain/documents/editor/types'
import {
  depotOf,
  loadLines,
  loadUnchanged,
  requireDraft,
  restoredHeader,
  tellOfFinerFigures,
} from '@/domain/documents/editor/openingSteps'
import { storedPictures } from '@/domain/documents/picturesApi'
import { kindOfNumber } from '@/domain/documents/kinds'
import { type Return, typedWipeZero } from '@/domain/documents/rules/returnMoney'
import { newPayment } from '@/domain/documents/rules/payments'
import { knownTotal } from '@/domain/documents/rules/savedDocuments'
import { storedWipeZero } from '@/domain/documents/rules/wipeZero'
import { companyRounding } from '@/domain/documents/settings'
import { ORDER_STATE } from '@/domain/documents/types'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { quantitiesOf } from '@/domain/lines/rules/savedLines'
import type { OrderLine } from '@/domain/lines/rules/types'
import { LineStore } from '@/domain/lines/store/lineStore'
import { getLastSupplier, getOrderSupplier } from '@/features/suppliers/orderSupplier'
import { isRefused, isRequestFailure, unlessFailed, unlessForbidden } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { getPurchase, getPurchaseSerialNos, PURCHASE_PICTURE_PATHS } from '../api'
import { PURCHASE, PURCHASE_RETURN } from '../kinds'
import { pricingFor, purchaseLinePolicy } from '../linePolicy'
import type { PurchaseEditParams } from '../additions'
import { linesOfCopy, linesOfOrder } from '../rules/orderLines'
import { recordPricing } from '../rules/pricing'
import { seesPrices } from '../seesPrices'
import type { CopyOrder, PurchaseDetail, PurchaseOrder } from '../types'
import { addGoodsById } from './addGoodsById'
import type { PurchaseEditorKind } from './editorKind'
import { getMoneyOfPurchase, moneyOfPurchase, type PurchaseMoney } from './moneyOfPurchase'
import type { PurchaseBackup, PurchaseOpening } from './types'

type Lists = PurchaseOpening['lists']

/** An opening before its lines were put into a store. */
type Sketch = Omit<PurchaseOpening, 'lists' | 'store'> & {
  saved?: Partial<Pick<PurchaseOrder, 'depotId'>>
  lines: readonly OrderLine[]
  /** They take their goods' purchase prices. */
  areUnpriced?: boolean
}

async function getLists(): Promise<Lists> {
  // A user who may not see the accounts still gets an editor, without them. The categories are
  // waited for but not handed on; if they fail to load, the opening fails too.
  const [allDept, totalAccounts] = await Promise.all([
    getStorehouses(),
    unlessForbidden(getAccounts()),
    getCategoryList(),
  ])
  return { allDept, totalAccounts }
}

/** An order keeps one who is disabled, deleted or not to be seen, but without his discount. */
async function supplierOf({ supplierId: id, supplierName = '' }: Partial<PurchaseOrder>) {
  if (!id) return undefined
  // Errors that did not come from a request are thrown on. A refusal passes silently, while any
  // other failed request warns the user to check the prices, as the discount is missing. Both end
  // in the fallback below.
  const onFile = await getOrderSupplier(id).catch((error: unknown) => {
    if (!isRequestFailure(error)) throw error
    if (!isRefused(error)) toastShow('没有取到供应商的折扣，请核对价格')
  })
  return onFile ?? { id, text: supplierName, discount: 100 }
}

/**
 * Drafts opened by number and drafts behind a backup both pass through here, so the check of the
 * state holds for both. The number asked for is written to ordersSn, whatever the answer had
 * there.
 */
async function loadDraft({ document }: PurchaseEditorKind, purchaseSn: string) {
  const { order, orderGood } = await getPurchase(document, purchaseSn)
  requireDraft(order.state, document)
  return { order: { ...order, ordersSn: purchaseSn }, orderGood }
}

/** Of goods that go back it follows their purchase, unless it was typed, and that stands as it did then. */
function wipeZeroOfSaved(
  order: PurchaseOrder,
  terms: Omit<Return, 'source'>,
  source?: PurchaseMoney,
) {
  if (!source) return storedWipeZero(order, terms.rounding)
  // An order without an update time is compared as of time 0. If the purchase has changed since,
  // the result is undefined and the stored amount is dropped, for it was reckoned from other
  // figures.
  const isAsThen = source.stoodAsNowAt(order.updateTime ?? 0)
  return isAsThen ? typedWipeZero(order.wipeZero, { ...terms, source }) : undefined
}

/**
 * Drafts and corrections both build on this and then override what differs: the day, the pictures
 * and, for a correction, the payments.
 */
async function sketchOfSaved(
  { document }: PurchaseEditorKind,
  { order, orderGood }: PurchaseDetail,
) {
  const { depotId, remark, otherCost, otherAccountItemId: itemId, sourceSn } = order
  // Without an answer it does not open: saved again, it would lose the serial numbers that it has.
  const [serialNos, supplier, { accountOf, accountItemOf }, source] = await Promise.all([
    getPurchaseSerialNos(document, order.purchaseSn, orderGood),
    supplierOf(order),
    getAccountFinder(),
    getMoneyOfPurchase(sourceSn),
  ])
  // Here a payment that is not shown counts as 0. sketchOfCorrection must tell the two apart, so
  // it reads the order's own value again.
  const { accountId, alreadyPaid = 0 } = order
  const policy = purchaseLinePolicy(document)
  tellOfFinerFigures(orderGood, policy)
  // The id is kept even if the account is no longer found, under a substitute name, so the payment
  // does not lose its account.
  const account = accountId
    ? { id: accountId, name: accountOf(accountId)?.name ?? '原账户' }
    : undefined
  const lines = linesOfOrder(orderGood, serialNos, policy, sourceSn)
  const rounding = companyRounding('purchase')
  const terms = { lines, policy, header: { otherCost }, rounding }
  return {
    lines,
    header: {
      depotId,
      remark,
      wipeZero: wipeZeroOfSaved(order, terms, source),
      otherCost,
      otherAccountItem: itemId
        ? { id: itemId, name: accountItemOf(itemId)?.name ?? '' }
        : undefined,
      sourceSn,
      source,
    },
    // Without a payment of its own the order would be paid as usual, which may be in full.
    payments: accountId || alreadyPaid ? [{ ...newPayment(account), amount: alreadyPaid }] : [],
    due: knownTotal(order),
    supplier,
  }
}

async function sketchOfDraft(kind: PurchaseEditorKind, purchaseSn: string) {
  const { order, orderGood } = await loadDraft(kind, purchaseSn)
  // The pictures are asked for by the order's id, so the draft has to be loaded first. If they
  // fail to load, the draft opens with an empty list.
  const [sketch, pictures] = await Promise.all([
    sketchOfSaved(kind, { order: { ...order, purchaseSn }, orderGood }),
    unlessFailed(storedPictures(PURCHASE_PICTURE_PATHS, order.id).list()),
  ])
  // With the setting on, the draft moves to the present time. With it off, the draft keeps its own
  // time, unless that is missing or 0.
  const businessTime = (!setting('autoRefreshDateSwitch') && order.businessTime) || Date.now()
  return {
    ...sketch,
    lines: sketch.lines.map((line) => ({ ...line, isDraftSave: true })),
    header: { ...sketch.header, businessTime },
    pictures: pictures ?? [],
    saved: order,
    isUnsaved: false,
  } satisfies Sketch
}

/** A revoked order hands over its whole header, and only its copy can correct it. */
const isCorrected = (
  { document }: PurchaseEditorKind,
  order: Partial<PurchaseOrder>,
): order is PurchaseOrder =>
  order.state === ORDER_STATE.revoked && kindOfNumber(order.purchaseSn ?? '') === document

async function sketchOfCorrection(kind: PurchaseEditorKind, revoked: PurchaseDetail) {
  const sketch = await sketchOfSaved(kind, revoked)
  const { alreadyPaid } = revoked.order
  // Nothing paid has to be said outright: an empty list would mean paid as usual. So 0 becomes one
  // payment without an account, while 60 keeps the payment of 60 from the sketch.
  const paidBefore = alreadyPaid === 0 ? [newPayment(undefined)] : sketch.payments
  // Who is shown no purchase prices is told neither them nor the payment, and books others.
  if (alreadyPaid === undefined) toastShow('没有取到原单的价格或付款，请同事核对后再提交')
  return {
    ...sketch,
    header: { ...sketch.header, ...dayOfCorrection(revoked.order, Date.now()) },
    // One that does not tell what was paid is paid as usual.
    payments: alreadyPaid === undefined ? [] : paidBefore,
    pictures: [],
    isUnsaved: true,
  } satisfies Sketch
}

/** The purchase whose goods go back: the one that is copied, or that of a copied return. */
async function purchaseGoingBack(
  { document }: PurchaseEditorKind,
  { order = {}, goodsGroup: orderGood = [] }: Partial<CopyOrder> = {},
): Promise<Pick<EditedHeader, 'sourceSn' | 'source'>> {
  const { purchaseSn = '', sourceSn } = order
  // In an editor for purchases this is false, so neither case below applies and the source stays
  // empty. In one for returns the number itself tells what was copied.
  const copied = document.isReturn && kindOfNumber(purchaseSn)
  if (copied === PURCHASE) {
    // The copied purchase is at hand and its money is worked out from it. A copied return only
    // names its purchase, which has to be fetched by that number.
    return { sourceSn: purchaseSn, source: await moneyOfPurchase({ order, orderGood }) }
  }
  if (copied !== PURCHASE_RETURN) return { sourceSn: '' }
  return { sourceSn, source: await getMoneyOfPurchase(sourceSn) }
}

async function sketchOfNew(kind: PurchaseEditorKind, params: PurchaseEditParams): Promise<Sketch> {
  const { order, goodsGroup = [] } = params.copyOrder ?? {}
  const policy = purchaseLinePolicy(kind.document)
  // This is awaited before the lines are made, because they are given the number of the purchase
  // they go back to.
  const goingBack = await purchaseGoingBack(kind, params.copyOrder)
  const lines = linesOfCopy(goodsGroup, policy, goingBack.sourceSn)
  // A sale's prices are replaced later, so for it only the quantities are looked at.
  tellOfFinerFigures(params.saleToPurchase ? quantitiesOf(goodsGroup) : goodsGroup, policy)
  const { depotId, wipeZero } = order ?? {}
  // A copy keeps its own supplier, even if that is none; only an editor without a copy starts with
  // the last one chosen. Without lines there is nothing to lose, so it does not count as unsaved.
  return {
    lines,
    areUnpriced: params.saleToPurchase,
    supplier: await (order ? supplierOf(order) : getLastSupplier(kind.lastChoices)),
    header: {
      depotId,
      // It was given on the lines as they were.
      wipeZero: wipeZero === undefined ? undefined : { amount: wipeZero, by: 'rule' },
      remark: '',
      businessTime: Date.now(),
      followsClock: true,
      otherCost: 0,
      ...goingBack,
    },
    pictures: [],
    payments: [],
    isUnsaved: lines.length > 0,
  }
}

async function open(
  kind: PurchaseEditorKind,
  { lines, areUnpriced, ...sketch }: Sketch,
  lists: Lists,
): Promise<PurchaseOpening> {
  // The depot is settled before the lines are loaded, because their context names it.
  const { depotId, keepsDepot } = depotOf(sketch, lists.allDept, kind.lastChoices)

  const store = new LineStore(purchaseLinePolicy(kind.document))
  const pricing = pricingFor(kind.document, sketch.supplier)
  // The supplier's pricing is in place before the lines come in.
  store.setPricing(pricing)
  const context = { partyId: sketch.supplier?.id ?? 0, storehouseId: depotId }
  await loadLines({ store, context }, lines)
  if (!keepsDepot) store.leaveWarehouse()
  if (areUnpriced) {
    // Two steps: the first reprices the loaded lines from their goods' records, the second puts
    // the supplier's pricing back for what is added or changed later. Without the second, new
    // lines would ignore his discount.
    store.setPricing(recordPricing({ seesNoPrices: !seesPrices() }), undefined, true)
    store.setPricing(pricing)
  }
  // The lines and areUnpriced were split off above and do not get into the opening. The settled
  // depot replaces the sketch's, which may have been missing.
  return { ...sketch, header: { ...sketch.header, depotId }, lists, store }
}

function getSketch(kind: PurchaseEditorKind, params: PurchaseEditParams): Promise<Sketch> {
  const { purchaseSn, copyOrder } = params
  // A number wins over a copy when both are given.
  if (purchaseSn) return sketchOfDraft(kind, purchaseSn)
  if (copyOrder && isCorrected(kind, copyOrder.order)) {
    const { order, goodsGroup: orderGood } = copyOrder
    return sketchOfCorrection(kind, { order, orderGood })
  }
  return sketchOfNew(kind, params)
}

export async function openPurchase(kind: PurchaseEditorKind, params: PurchaseEditParams) {
  const { goodsId } = params
  // The lists and the sketch do not need each other and load side by side; open needs both.
  const [lists, sketch] = await Promise.all([getLists(), getSketch(kind, params)])
  const opening = await open(kind, sketch, lists)
  if (!goodsId) return opening
  const context = { partyId: opening.supplier?.id ?? 0, storehouseId: opening.header.depotId }
  // One piece is added last, when the store has its pricing and lines and the depot is settled. It
  // exists nowhere but in the editor, hence isUnsaved.
  await addGoodsById({ store: opening.store, context }, goodsId, 1)
  return { ...opening, isUnsaved: true }
}

/** Gives nothing for changes to a draft that has moved on: as a new order they would be bought twice. */
export async function openBackup(
  kind: PurchaseEditorKind,
  backup: Backup<PurchaseBackup>,
  { lists }: PurchaseOpening,
): Promise<PurchaseOpening | undefined> {
  const load = (purchaseSn: string) => loadDraft(kind, purchaseSn)
  // A backup of an order that was never saved has nothing to compare and skips the check. One of a
  // draft goes on only if loadUnchanged still gives that draft.
  const draft = backup.saved && (await loadUnchanged(kind.document, backup.saved, load))
  if (backup.saved && !draft) return undefined
  const stored = draft && storedPictures(PURCHASE_PICTURE_PATHS, draft.order.id)
  // The supplier comes from the backup's own part. The stored pictures win if they could be
  // loaded, even when there are none; otherwise those of the backup serve. The lists are taken
  // over from the opening at hand.
  const sketch: Sketch = {
    lines: backup.goodsGroup,
    ...backup.own,
    header: restoredHeader(backup, Date.now()),
    payments: [...(backup.paying?.payments ?? [])],
    paying: backup.paying,
    pictures: (stored && (await unlessFailed(stored.list()))) ?? backup.pictures,
    saved: draft?.order,
    isUnsaved: true,
  }
  return open(kind, sketch, lists)
}
