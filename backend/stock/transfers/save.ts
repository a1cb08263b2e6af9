/*
 * Saves a transfer as a draft or commits it. Both endpoints run the same `save`, which checks the
 * header, builds the lines, books them through bookTransfer and, if asked, stores the goods out at
 * once. Stock is checked only on committing, so a draft may ask for more than there is. The reply
 * is read back from the books, and its header can be sent again to change or commit the draft.
 */
import type { Right } from '@/foundation/core/constants/rights'
import type {
  SentTransferLine,
  TransferHeader,
  TransferSerialNo,
} from '@/features/stock/transfers/types'
import { multiply, pricePrecisionOf } from '../../books/amounts'
import { costPriceOf } from '../../books/cost'
import { readDocument } from '../../books/documents'
import { storeOut, waitingLines } from '../../books/stock'
import { isWithin } from '../../books/scope'
import { type Actor, STATE, type StoredDocument } from '../../books/types'
import { checkBusinessTime, readForChange } from '../../documents/checks'
import { type CheckedLine, checkStock, toLine } from '../../documents/orderLines'
import { type Call, endpoint, requireRight, type User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { bookTransfer } from './book'
import { inStorehouseOf, seesPrices, transferHeader } from './read'

/**
 * Names the fields that are taken from the request, with their types. It runs twice in a save,
 * once for the header and once for the goods, and changes nothing.
 */
function readSent({ input }: Call) {
  const header = input.json<Partial<TransferHeader>>(
    {
      orderNo: 'text',
      optimisticLockVersion: 'number',
      businessTime: 'number',
      outStorehouseId: 'number',
      inStorehouseId: 'number',
      remark: 'text',
    },
    'storeTransferOrder',
  )
  const goods = input.jsonList<SentTransferLine>(
    {
      goodId: 'number',
      goodsSn: 'text',
      unitId: 'number',
      quantity: 'number',
      truePrice: 'number',
      batchId: 'number',
    },
    'goods',
  )
  const serialNos = input.jsonList<TransferSerialNo>(
    { goodsSn: 'text', serialNo: 'text' },
    'goodsSerialnoList',
  )
  return { header, goods, serialNos }
}

/** What one unit is worth by the company's choice, for a user who is not shown prices. */
function ownPrice(db: Database, { goodId, unitId }: SentTransferLine, storehouseId: number) {
  const sql = 'SELECT rate, factoryPrice FROM goodsUnits WHERE goodsId = ? AND unitId = ?'
  const unit = db.get<{ rate: number; factoryPrice: number }>(sql, goodId, unitId)
  // A unit that the goods do not have yields 0, not an error.
  if (!unit) return 0
  // The factory price is kept for each unit, but the cost is that of a base unit and has to be
  // multiplied: a cost of 2 for a box of 24 gives 48. Any other setting, even none, leads to the
  // cost in the storehouse that the goods leave.
  return readSetting(db, 'storeTransferOrderPrice') === 'factoryPrice'
    ? Number(unit.factoryPrice)
    : multiply(costPriceOf(db, goodId, storehouseId), unit.rate, pricePrecisionOf(db))
}

/** Serial numbers belong to a SKU, and fill its lines in turn. */
function toLines(call: Call, storehouseId: number, draft?: StoredDocument): CheckedLine[] {
  const { db, user } = call
  const { goods, serialNos } = readSent(call)
  // Holds the serial numbers that no line has taken yet. It compares entries by identity, so the
  // same number sent twice stays two entries.
  const left = new Set(serialNos)
  const lines = goods.map((good) => {
    // A price sent by someone who is not shown prices is ignored. For the others a sent 0 counts,
    // and only an absent price is replaced.
    const price =
      (seesPrices(db, user) ? good.truePrice : undefined) ?? ownPrice(db, good, storehouseId)
    const figures = { unitQuantity: good.quantity, price, truePrice: price, discount: 100 }
    const { goodId, unitId, batchId } = good
    const sent = { goodId, unitId, batchId, ...figures }
    const line = toLine(db, sent, draft)
    // Each line takes at most its quantity in base units, and what it takes is gone for the next.
    // Two lines of one speaker each, sent with numbers A and B, get A and B in turn.
    const own = [...left].filter(({ goodsSn }) => goodsSn === good.goodsSn).slice(0, line.quantity)
    for (const serial of own) left.delete(serial)
    return { ...line, serialNos: [...new Set(own.map(({ serialNo }) => serialNo ?? ''))] }
  })
  if (lines.length === 0) refuse('请选择商品！')
  // Can be judged only after all lines have taken theirs. Left over are numbers beyond the
  // quantity, such as the second of two for a single speaker, and those whose SKU is on no line.
  if (left.size > 0) refuse('选择的序列号数量不能超过调拨数量')
  return lines
}

/** A draft that comes to her shop may leave from another's warehouse, as a colleague there has named it. */
function actorFor(db: Database, user: User, draft: StoredDocument, outStorehouseId: number): Actor {
  const sql = 'SELECT storeId FROM storehouses WHERE id = ?'
  const inStoreId = db.value<number>(sql, inStorehouseOf(draft)) ?? null
  // Holds only while the outgoing storehouse is still the one in the draft. The destination is
  // also read from the draft, not from the request, so she cannot gain this by naming her own shop
  // now.
  const isNamed = draft.storehouseId === outStorehouseId && isWithin(user.scope.edit, inStoreId)
  // Without a scope the booking is not limited to her shop. Only bookTransfer gets this actor;
  // storing out is done as the plain user.
  return isNamed ? { ...user, scope: undefined } : user
}

function save(call: Call, isDraft: boolean) {
  const { db, input, user } = call
  const { header } = readSent(call)
  const draft = readForChange(db, { ...header, ordersSn: header.orderNo }, 'transfer')
  // Stops a transfer from being committed twice, which would move the goods again.
  if (draft && draft.state !== STATE.draft) refuse('该调拨单已不是草稿')

  // Finds nothing for a storehouse that is unknown or no longer has status 1, and the caller then
  // refuses.
  const inUse = (id?: number) =>
    db.value<number>('SELECT id FROM storehouses WHERE id = ? AND status = 1', id)
  const outStorehouseId = inUse(header.outStorehouseId) ?? refuse('请选择调出仓库')
  const inStorehouseId = inUse(header.inStorehouseId) ?? refuse('请选择调入仓库')
  if (outStorehouseId === inStorehouseId) refuse('调出仓库和调入仓库不能相同')
  const businessTime = header.businessTime ?? Date.now()
  checkBusinessTime(db, businessTime, user, draft)

  const lines = toLines(call, outStorehouseId, draft)
  // Must come before the booking, while the stock still shows what is there to take.
  if (!isDraft) checkStock(db, { lines, storehouseId: outStorehouseId, action: '调拨' })
  const transfer = { outStorehouseId, inStorehouseId, businessTime, remark: header.remark }
  const actor = draft ? actorFor(db, user, draft, outStorehouseId) : user
  const id = bookTransfer(db, { ...transfer, lines, isDraft }, actor, draft)

  // The flag has no effect when nothing waits to leave, and then the extra right is not required
  // either. The document is read anew because bookTransfer returns only its id.
  if (input.flag('isWout') && waitingLines(readDocument(db, id)).length > 0) {
    requireRight(user, 'storeOutOrderApproval')
    storeOut(db, readDocument(db, id), user)
  }
  return ok(transferHeader(db, readDocument(db, id)))
}

const saveEndpoint = (action: string, right: Right, isDraft: boolean) =>
  endpoint(`/admin/inner/storehouse/storeTransferOrder/${action}.ac`, right, (call) =>
    save(call, isDraft),
  )

export const saveEndpoints = [
  saveEndpoint('storeTransferOrderSave', 'storeTransferOrderSaveDraft', true),
  saveEndpoint('storeTransfer', 'storeTransferOrderConfirm', false),
]
