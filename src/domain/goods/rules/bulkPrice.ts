import type {
  AdjustedPriceEntry,
  BatchGoods,
  BatchPriceRequest,
  CalculateType,
  FixedPriceEntry,
} from '../types/list'
import type { Flag } from '../types'

/** As the base of an adjustment: the very price that is being changed. */
export const OWN_PRICE = 0

export interface PriceRow {
  name: string
  priceType: number
  priceNew?: number
  adjustPrice?: number
  oldPriceType: number
  calculateType: CalculateType
  synUnitPrice: boolean
}

export interface BatchPriceContent {
  /** Each price is worked out from an old one, in place of being the same for all goods. */
  isAdjustment: boolean
  remark: string
  isCoverRemark: boolean
}

export const newPriceRow = (name: string, priceType: number): PriceRow => ({
  name,
  priceType,
  oldPriceType: priceType > 0 ? OWN_PRICE : priceType,
  calculateType: 'add',
  synUnitPrice: false,
})

const flag = (isOn: boolean): Flag => (isOn ? 1 : 0)

function toFixedEntry({ priceType, priceNew, synUnitPrice }: PriceRow): FixedPriceEntry[] {
  return priceNew === undefined ? [] : [{ priceType, priceNew, synUnitPrice: flag(synUnitPrice) }]
}

function toAdjustedEntry(row: PriceRow): AdjustedPriceEntry[] {
  const { priceType, adjustPrice, calculateType } = row
  if (adjustPrice === undefined) return []
  const oldPriceType = row.oldPriceType === OWN_PRICE ? priceType : row.oldPriceType
  const synUnitPrice = flag(row.synUnitPrice)
  return [{ priceType, adjustPrice, calculateType, oldPriceType, synUnitPrice }]
}

/** A row without a value leaves its price as it is; 0 is a value. */
export function toPriceRequest(
  goods: readonly BatchGoods[],
  { isAdjustment, remark, isCoverRemark }: BatchPriceContent,
  rows: readonly PriceRow[],
): BatchPriceRequest {
  return {
    lstGoods: goods.map(({ id, goodsSn }) => ({ id, goodsSn })),
    goodsIds: goods.map(({ id }) => id),
    remark: remark.trim(),
    isCoverRemark: flag(isCoverRemark),
    priceList: isAdjustment ? rows.flatMap(toAdjustedEntry) : rows.flatMap(toFixedEntry),
  }
}

export const dividesByZero = ({ priceList }: BatchPriceRequest) =>
  priceList.some(
    (entry) => 'calculateType' in entry && entry.calculateType === 'div' && entry.adjustPrice === 0,
  )
