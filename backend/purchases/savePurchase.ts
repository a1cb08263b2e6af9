/*
 * Saves purchases and purchase returns, as drafts or completed, behind one endpoint for each kind.
 * savePurchase checks rights, state, supplier and lines, prices the lines, works out the amounts
 * and payment, and only then writes the document. Goods remarks, batch dates and publishing follow
 * for purchases. The endpoint then reads the document back and answers with its header, so the
 * client sees what was stored, less the prices it may not see.
 */
import { LONGEST_SERIAL_NO } from '@/domain/lines/rules/serialNos'
import type {
  LinePrices,
  SavePurchaseRequest,
  SentPurchaseLine,
} from '@/features/purchases/saveTypes'
import { add, checkAmount, moneyPlacesOf } from '../books/amounts'
import { bookDocument, findDocument, readDocument, replaceDocument } from '../books/documents'
import { raisePending, usesStoreOut } from '../books/stock'
import { readSupplier } from '../books/suppliers'
import { DIRECTION, type NewDocument, STATE, type StoredDocument } from '../books/types'
import { checkBusinessTime, paymentsOf, readForChange } from '../documents/checks'
import { checkIncoming, checkNoneStopped, checkStock, toLine } from '../documents/orderLines'
import { type Call, endpoint, requireRight } from '../frame/area'
import { type Database, IN_LIST } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { publishGoods } from '../goods/posts'
import type { Shape } from '../frame/shapes'
import { type PurchaseKind, RIGHTS, signOf } from './kinds'
import { withAllowedPrices } from './priceRights'
import { purchaseHeader } from './readPurchase'
import { untoldPrices } from './supplierPrices'

/**
 * Upper bound that checkAmount gets for the other cost, the amount wiped off and the payment.
 */
const LARGEST_TOTAL = 10 ** 11

const REQUEST_SHAPE: Shape<SavePurchaseRequest> = {
  saveType: 'text',
  order: {
    purchaseSn: 'text',
    sourceSn: 'text',
    optimisticLockVersion: 'number',
    businessTime: 'number',
    supplierId: 'number',
    depotId: 'number',
    remark: 'text',
    otherCost: 'number',
    otherAccountItemId: 'number',
    wipeZero: 'number',
    alreadyPaid: 'number',
    accountId: 'number',
  },
  orderGood: [
    {
      goodId: 'number',
      unitId: 'number',
      unitQuantity: 'number',
      remark: 'text',
      price: 'number',
      discount: 'number',
      truePrice: 'number',
      batchId: 'number',
      batchSn: 'text',
      produceDate: 'number',
      expireDate: 'number',
      serialNos: [{ serialNo: 'text', remark: 'text' }],
    },
  ],
  goodsExtra: { isPost: 'value', isWechatOnsale: 'value' },
}

/**
 * One empty or overlong number refuses the whole order; a line without a list just has no numbers.
 */
function serialNosOf({ serialNos }: SentPurchaseLine): string[] {
  return (serialNos ?? []).map(({ serialNo }) =>
    serialNo && serialNo.length <= LONGEST_SERIAL_NO ? serialNo : refuse('序列号不正确'),
  )
}

/** One that tells its price must tell what makes it up. */
const isTold = (good: SentPurchaseLine): good is SentPurchaseLine & LinePrices => good.price != null

/**
 * What is due is the lines plus the other cost minus what is wiped off: 123.5 + 6 - 0.5 = 129. The
 * stored totals hold the lines alone, 123.5. Amounts that were not sent count as 0.
 */
function amountsOf(db: Database, order: SavePurchaseRequest['order'], lineAmounts: number[]) {
  const checked = (amount?: number) => checkAmount(db, Number(amount ?? 0), LARGEST_TOTAL)
  const [otherCost, wipeZero] = [checked(order.otherCost), checked(order.wipeZero)]
  const hasItem = db.get('SELECT 1 FROM accountItems WHERE id = ?', order.otherAccountItemId)
  if (otherCost && !hasItem) refuse('请选择账目类型')
  const totalAmount = add(...lineAmounts)
  // Wiping off everything is allowed: 8 off 8 leaves 0, while 8.01 is refused.
  const due = add(totalAmount, otherCost, -wipeZero)
  if (due < 0) refuse('抹零金额不可大于单据金额')
  const paid = checked(order.alreadyPaid)
  if (paid < 0) refuse('金额不正确')
  // An account item sent without a cost is dropped, so none is stored that has no amount.
  const accountItemId = otherCost ? order.otherAccountItemId : null
  return {
    due,
    paid,
    otherCost,
    wipeZero,
    accountItemId,
    totalAmount,
    trueTotalAmount: totalAmount,
  }
}

/** Who is not told what a draft was to be paid leaves it as it was: all that is due, or that much of it. */
function keptPayment({ payments: [payment], needAmount }: StoredDocument, due: number) {
  // Stored amounts are signed, hence the Math.abs. The test for paid > 0 keeps an unpaid draft
  // with nothing due from counting as paid in full. A draft with 18 of 18 paid that now comes to
  // 36 pays 36; one with 10 paid still pays 10, or less if less is due.
  const paid = Math.abs(payment?.amount ?? 0)
  const isInFull = paid > 0 && paid === Math.abs(needAmount)
  return { accountId: payment?.accountId, amount: isInFull ? due : Math.min(paid, due) }
}

/** The purchase whose goods go back, whatever has become of it, and whoever gets them. */
function sourceOf(db: Database, key?: string | number | null) {
  // The key may be an order's number or its id. If it finds nothing, or a document of another
  // kind, the return simply has no source.
  const source = key ? findDocument(db, key) : undefined
  return source?.kind === 'purchase' ? readDocument(db, source.id) : undefined
}

/** What a purchase tells of its goods beside the books. */
function noteOnGoods({ db, user }: Call, request: SavePurchaseRequest): void {
  for (const { goodId, serialNos } of request.orderGood) {
    for (const { serialNo, remark } of serialNos ?? []) {
      // A number that the shop has keeps its remark: a draft may name it by mistake.
      const sql = `
        REPLACE INTO serialNoRemarks SELECT :goodId, :serialNo, :remark WHERE :isBooked OR NOT EXISTS (
          SELECT 1 FROM heldSerialNos WHERE goodsId = :goodId AND serialNo = :serialNo)`
      // Once completed, the order's own numbers may already be among those held, as the document
      // is written first; isBooked lets their remarks through all the same.
      db.run(sql, {
        goodId,
        serialNo,
        remark: remark ?? '',
        isBooked: request.saveType === 'confirm',
      })
    }
  }
  // A draft ends here: batch dates, posts and the shop status wait until it is completed.
  if (request.saveType !== 'confirm') return
  for (const { goodId, batchSn, produceDate, expireDate } of request.orderGood) {
    // The coalesce keeps the date on file where the line sends none.
    const sql = `
      UPDATE batches SET produceDate = coalesce(?, produceDate), expireDate = coalesce(?, expireDate)
      WHERE goodsId = ? AND batchSn = ?`
    if (batchSn) db.run(sql, produceDate, expireDate, goodId, batchSn)
  }
  const ids = JSON.stringify(request.orderGood.map(({ goodId }) => goodId))
  if (request.goodsExtra?.isPost) {
    requireRight(user, 'goodsManEdit')
    // Several of the goods may share one spuId, and DISTINCT has it published once.
    const sql = `SELECT DISTINCT spuId FROM skus WHERE id ${IN_LIST}`
    for (const { spuId } of db.all<{ spuId: number }>(sql, ids)) publishGoods(db, spuId)
  }
  if (request.goodsExtra?.isWechatOnsale) {
    requireRight(user, 'commodityManEdit')
    db.run(`UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id ${IN_LIST}`, ids)
  }
}

/** Saves a draft, or completes one or a new order. Gives the order's id. */
function savePurchase(call: Call, kind: PurchaseKind, request: SavePurchaseRequest): number {
  const { db, user } = call
  const { order, orderGood } = request
  // Whatever is not confirm is saved as a draft.
  const isDraft = request.saveType !== 'confirm'
  const isPurchase = kind === 'purchase'
  // Purchases have separate rights for drafts and for completing; a return needs the same edit
  // right for both.
  const purchaseRight = isDraft ? 'purchaseOrderSaveDraft' : 'approvalConfirmPurchase'
  requireRight(user, isPurchase ? purchaseRight : RIGHTS[kind].edit)

  const stored = readForChange(db, { ...order, ordersSn: order.purchaseSn }, kind)
  // Keeps a completed order from being booked a second time.
  if (stored && stored.state !== STATE.draft) refuse('该单据已不是草稿，不能重复保存')
  const supplier = readSupplier(db, order.supplierId || refuse('请选择供应商！'))
  // A return draft saved again without a sourceSn keeps the source it already has.
  const source = isPurchase ? undefined : sourceOf(db, order.sourceSn || stored?.sourceId)
  // What he has sold can still go back.
  if (supplier.status !== 1 && supplier.id !== source?.supplierId) refuse('该供应商已停用')
  if (orderGood.length === 0) refuse('请选择商品！')
  checkBusinessTime(db, order.businessTime, user, stored)

  const direction = isPurchase ? DIRECTION.in : DIRECTION.out
  const amountPlaces = moneyPlacesOf(db)
  const sentLines = orderGood.map((good) => {
    // Lines that untoldPrices can look back on: those of the stored draft first, then those of the
    // purchase being returned.
    const earlier = [stored, source].flatMap((document) => document?.lines ?? [])
    const priced = isTold(good)
      ? good
      : { ...good, ...untoldPrices(db, { kind, supplier, earlier }, good) }
    const sent = { ...priced, isGift: 0, serialNos: serialNosOf(good) }
    const line = toLine(db, sent, stored, direction, amountPlaces)
    // A draft changes nothing on file yet.
    const { produceDate, expireDate } = good
    return isDraft && isPurchase ? { ...line, produceDate, expireDate } : line
  })
  // Goods that are no longer sold can still go back.
  if (isPurchase) checkNoneStopped(sentLines, stored)
  // This has to come before the amounts, which are summed from the lines it gives back.
  const lines = withAllowedPrices(call, kind, sentLines)
  // due and paid are taken out because the document holds them in signed form, as needAmount and
  // payments.
  const { due, paid, ...amounts } = amountsOf(
    db,
    order,
    lines.map((line) => line.trueAmount),
  )
  const [storehouseId, sign] = [order.depotId, signOf(kind)] as const
  // Only a missing alreadyPaid keeps the draft's payment; a 0 is an answer and clears it. A new
  // order without one pays nothing.
  const isPaidAsBefore = stored && order.alreadyPaid == null
  const payment = isPaidAsBefore
    ? keptPayment(stored, due)
    : { accountId: order.accountId, amount: paid }
  const payments = paymentsOf(db, [payment], { storehouseId, isDraft, sign })
  // Drafts skip both checks, so they may name goods that could not be booked yet.
  if (!isDraft && isPurchase) checkIncoming(db, lines)
  if (!isDraft && !isPurchase) checkStock(db, { lines, storehouseId, action: '退货' })

  // Only a completed order can be deferred, and only where the shop uses the store-out. The || 0
  // on needAmount turns the -0 of a negative sign and nothing due into 0.
  const document: NewDocument = {
    ...amounts,
    kind,
    storehouseId,
    lines,
    payments,
    state: isDraft ? STATE.draft : STATE.booked,
    isDeferred: !isDraft && usesStoreOut(db) ? 1 : 0,
    businessTime: order.businessTime,
    supplierId: supplier.id,
    sourceId: source?.id,
    needAmount: sign * due || 0,
    remark: order.remark,
  }
  // A stored draft keeps its id; only a new order gets one from bookDocument. The steps below need
  // the document written, since raisePending goes by that id.
  if (stored) replaceDocument(db, stored, document, user)
  const id = stored?.id ?? bookDocument(db, document, user)
  raisePending(db, id, user)
  if (isPurchase) noteOnGoods(call, request)
  return id
}

const save = (path: string, kind: PurchaseKind) =>
  endpoint(path, (call) => {
    const request = call.input.jsonWith<SavePurchaseRequest>(REQUEST_SHAPE, 'order', 'orderGood')
    const id = savePurchase(call, kind, request)
    return ok(purchaseHeader(call.db, readDocument(call.db, id), call.user))
  })

export const saveEndpoints = [
  save('/admin/inner/orders/purchase/purchaseOrderSave.ac', 'purchase'),
  save('/admin/inner/orders/purchase/rejectPurchaseOrderSave.ac', 'purchaseReturn'),
]
