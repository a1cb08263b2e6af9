/*
 * Checks an assembly order sent by the app and books it, as a draft or for good. saveAssembly
 * reads the input, finds the draft that it may replace, and checks the storehouse and the time.
 * toCosted then turns each line into a pair, one half for the stock check and the other for
 * bookAssembly. The checks come before bookAssembly, so a refused order is not booked.
 */
import {
  ASSEMBLY_TYPE,
  type AssemblySave,
  type SentAssemblyLine,
} from '@/features/stock/assembly/types'
import { add, divide, multiply } from '../../books/amounts'
import { findGoodsBySn, maySeePurchasePrices } from '../../books/catalogue/read'
import { costPriceOf } from '../../books/cost'
import { readDocument } from '../../books/documents'
import { STATE } from '../../books/types'
import { checkBusinessTime, readForChange } from '../../documents/checks'
import { checkNoneStopped, checkStock, toLine } from '../../documents/orderLines'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { bookAssembly } from './book'

const LINE = { goodsSn: 'text', quantity: 'number', unitCost: 'number' } as const

/** A user who is not shown costs cannot send them: the warehouse's own stand in. */
function toCosted({ db, user }: Call, sent: SentAssemblyLine, storehouseId: number) {
  const goods = findGoodsBySn(db, sent.goodsSn ?? '') ?? refuse('单据中有商品已被删除')
  // The sent line names no unit: its quantity is taken to be in the main one.
  const sql = 'SELECT unitId FROM goodsUnits WHERE goodsId = ? AND main = 1'
  const unitCost = maySeePurchasePrices(user)
    ? Number(sent.unitCost ?? 0)
    : costPriceOf(db, goods.id, storehouseId)
  const checked = toLine(db, {
    goodId: goods.id,
    unitId: db.value<number>(sql, goods.id) ?? 0,
    unitQuantity: sent.quantity,
    price: unitCost,
    truePrice: unitCost,
    discount: 100,
  })
  checkNoneStopped([checked])
  // The order names no batch, so the batches would no longer add up to the stock.
  if (checked.goods.batchEnable && Number(readSetting(db, 'goodsBatchEnable'))) {
    refuse(`【${goods.name}】开启了批次功能，不能组装或拆卸`)
  }
  return { checked, costed: { goodsId: goods.id, unitQuantity: checked.unitQuantity, unitCost } }
}

/**
 * Undefined for an order that has no number yet.
 */
const versionOf = (db: Database, ordersSn?: string) =>
  ordersSn ? readDocument(db, ordersSn, 'assembly').optimisticLockVersion : undefined

export function saveAssembly(call: Call, isDraft: boolean) {
  const { db, input, user } = call
  const sent = input.jsonWith<AssemblySave>(
    {
      ordersSn: 'text',
      optimisticLockVersion: 'number',
      ordersType: 'number',
      depotId: 'number',
      businessTime: 'number',
      remark: 'text',
      assemblyGoods: LINE,
      subGoods: [LINE],
    },
    'assemblyGoods',
    'subGoods',
  )
  // An app may know a draft without its version, which nobody is sure to have told it.
  const { optimisticLockVersion = versionOf(db, sent.ordersSn) } = sent
  const draft = readForChange(db, { ...sent, optimisticLockVersion }, 'assembly')
  if (draft && draft.state !== STATE.draft) refuse('该单据已不是草稿')
  // Only a storehouse with status 1 will do; an unknown id is refused in the same way.
  const storehouseId =
    db.value<number>('SELECT id FROM storehouses WHERE id = ? AND status = 1', sent.depotId) ??
    refuse('请选择仓库！')
  const { businessTime = Date.now(), remark } = sent
  checkBusinessTime(db, businessTime, user, draft)

  const kit = toCosted(call, sent.assemblyGoods, storehouseId)
  const parts = sent.subGoods.map((line) => toCosted(call, line, storehouseId))
  const components = parts.map(({ costed }) => costed)
  if (parts.length === 0) refuse('请检查商品信息')
  if (components.some(({ goodsId }) => goodsId === kit.costed.goodsId)) {
    refuse('组合件和子件中的商品不允许相同！')
  }

  // Any type but disassemble, even none at all, counts as assembling.
  const isAssembled = sent.ordersType !== ASSEMBLY_TYPE.disassemble
  // The storehouse's own cost of the kit need not match what goes into it this time, so the
  // components' value replaces it: 6 of them at 5.00 make 30.00, which over 2 kits gives 15.0000
  // each.
  if (isAssembled && !maySeePurchasePrices(user)) {
    const total = add(...components.map((part) => multiply(part.unitCost, part.unitQuantity)))
    kit.costed.unitCost = divide(total, kit.costed.unitQuantity, 4)
  }
  // Holds what leaves stock: the components when assembling, the kit when taking apart. What comes
  // in needs no stock check.
  const lines = (isAssembled ? parts : [kit]).map(({ checked }) => checked)
  // A draft skips this, so it may name more than there is; the check comes when it is confirmed.
  if (!isDraft) checkStock(db, { lines, storehouseId, action: isAssembled ? '组装' : '拆卸' })

  const ordersType = isAssembled ? ASSEMBLY_TYPE.assemble : ASSEMBLY_TYPE.disassemble
  const order = { ordersType, storehouseId, businessTime, remark, kit: kit.costed, components }
  const id = bookAssembly(db, { ...order, isDraft }, user, draft)
  // bookAssembly gives back an id, but the app asks for orders by number, so that is read from the
  // document.
  return ok({ ordersSn: readDocument(db, id).ordersSn })
}
