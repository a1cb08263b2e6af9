import { isSet } from '@/domain/goods/rules/unitPrices'
import { agreedFigures } from '@/domain/lines/rules/entry'
import { GOODS_MAX_NUMBER } from '@/domain/lines/rules/policy'
import type { SentPurchaseLine } from '@/features/purchases/saveTypes'
import { calcDetailTruePrice, decimalAdd } from '@/foundation/core/numbers/decimal'
import { roundHalfUp, toNumber } from '@/foundation/core/numbers/exact'
import type { ImportItem, ImportRow } from '../types'
import { type Places, rowAmount } from './amounts'
import { findItemFault } from './editing/goodsNumbers'
import { itemsToStore } from './goodsRecords'
import { costOf, skuKeyOf } from './skus'

const { NINTH, PRICE, AMOUNT } = GOODS_MAX_NUMBER

/** The rows of the paper that go into the order, with their goods items. */
export const chosenRows = (items: readonly ImportItem[]) =>
  items
    .filter(({ checked }) => checked)
    .flatMap((item) =>
      item.goodsList.filter(({ checked }) => checked).map((row) => ({ item, row })),
    )

export const isReturned = ({ quantity }: Pick<ImportRow, 'quantity'>) => toNumber(quantity) < 0

function faultOfRow(row: ImportRow, places: Places): string | undefined {
  const [quantity, price] = [Math.abs(toNumber(row.quantity)), toNumber(costOf(row))]
  if (quantity === 0) return '数量不可为0'
  if (quantity > NINTH) return `数量不可大于${NINTH}`
  if (price < 0) return '拿货价不可小于0'
  if (price > PRICE) return `拿货价不可大于${PRICE}`
  return Math.abs(rowAmount(row, places)) > AMOUNT ? `金额不可大于${AMOUNT}` : undefined
}

/** Why a purchase or a return would refuse the chosen rows, told by the first of them. */
export function findRowFault(items: readonly ImportItem[], places: Places): string | undefined {
  const chosen = chosenRows(items)
  if (chosen.length === 0) return '请选择商品！'
  // Taken in again, an item may still be without its rows, and would be missing in the order.
  const empty = items.find(
    ({ checked, goodsList }) => checked && !goodsList.some((row) => row.checked),
  )
  if (empty) return `【${empty.goodsName}】请选择商品！`
  const prices = new Map<string, number | undefined>()
  for (const { item, row } of chosen) {
    const fault = faultOfRow(row, places)
    if (fault) return `【${item.goodsName}】${fault}`
    if (!row.goodsSn) return `【${item.goodsName}】请输入货号`
    if (!row.isOnSale) return `【${item.goodsName}】已停用，不能开单`
    // An order has one line for each unit, and a line has one price.
    const key = `${item.key} ${skuKeyOf(row)} ${isReturned(row)}`
    const price = isSet(row.price) ? toNumber(row.price) : undefined
    if (prices.has(key) && prices.get(key) !== price)
      return `【${item.goodsName}】相同商品暂不支持同时存在2条采购记录`
    prices.set(key, price)
  }
  // The company would refuse such goods, when others of the import are already created.
  for (const item of itemsToStore(items)) {
    const fault = findItemFault(item)
    if (fault) return `【${item.goodsName || '没有名称'}】${fault}`
  }
  return undefined
}

/** On which terms the goods on the paper are booked. */
export interface PaperTerms {
  /** The supplier's. The paper's prices are after it, those of the goods' records before. */
  discount: number
  places: Places
  /** What known goods cost without a price is then for the back end to say, as in any purchase. */
  seesNoPrices?: boolean
}

function pricesOf(row: ImportRow, { discount, places, seesNoPrices }: PaperTerms) {
  if (isSet(row.price)) {
    const usual = [{ price: toNumber(row.factoryPrice), discount }]
    return agreedFigures(toNumber(row.price), usual, { pricePrecision: places.price })
  }
  if (seesNoPrices && !isSet(row.factoryPrice)) return {}
  const price = roundHalfUp(row.factoryPrice, places.price)
  return { price, discount, truePrice: calcDetailTruePrice(price, discount, places.price) }
}

function toLines(rows: readonly ImportRow[], terms: PaperTerms): SentPurchaseLine[] {
  const lines = new Map<string, SentPurchaseLine>()
  for (const row of rows) {
    // New goods have no id until they are stored.
    const { goodId = 0, goodsSn, unitId = 0, quantity } = row
    const key = `${goodId || goodsSn}-${unitId}`
    const before = lines.get(key)?.unitQuantity ?? 0
    lines.set(key, {
      goodId,
      unitId,
      ...pricesOf(row, terms),
      remark: '',
      serialNos: [],
      unitQuantity: decimalAdd(before, Math.abs(toNumber(quantity)), undefined, true),
    })
  }
  return [...lines.values()]
}

/** What comes in is a purchase, what goes back a return: both with quantities above 0. */
export function splitRows(items: readonly ImportItem[], terms: PaperTerms) {
  const rows = chosenRows(items).map(({ row }) => row)
  return {
    purchase: toLines(
      rows.filter((row) => !isReturned(row)),
      terms,
    ),
    purchaseReturn: toLines(rows.filter(isReturned), terms),
  }
}
