import { type Numeric, quotient, roundHalfUp, toNumber } from '../numbers/exact'

/** The units that a shelf life is shown in. It is always stored in hours. */
export const ShelfLifeTypeList = [
  { shelfLifeType: 1, text: '小时', hours: 1 },
  { shelfLifeType: 2, text: '天', hours: 24 },
  { shelfLifeType: 3, text: '月', hours: 24 * 30 },
  { shelfLifeType: 4, text: '年', hours: 24 * 365 },
] as const

/** "1.5天" for 36 hours shown in days; the empty text for goods without a shelf life. */
export function shelfLife(goods: { shelfLife?: Numeric; shelfLifeType?: Numeric }): string {
  const type = toNumber(goods.shelfLifeType)
  const unit = ShelfLifeTypeList.find(({ shelfLifeType }) => shelfLifeType === type)
  if (!unit || !toNumber(goods.shelfLife)) return ''
  return `${roundHalfUp(quotient(goods.shelfLife, unit.hours), 4)}${unit.text}`
}
