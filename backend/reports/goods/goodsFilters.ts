import type { LineFilters } from '../../books/lineReport'
import { readTime } from '../../frame/days'
import type { Input } from '../../frame/input'

/** The end is the last second or millisecond that belongs to the period. */
export const untilEnd = (time?: number) => time && time + (time % 1000 === 999 ? 1 : 1000)

/** The fields of a goods report's search box, by the members in which they arrive. */
export const searchedGoods = (input: Input): LineFilters => ({
  goodsKey: input.text('goodsSearchKey'),
  goodsName: input.text('goodsName'),
  goodsSnPart: input.text('goodsSn'),
  barCode: input.text('barCode'),
  skuProperty: input.text('specsKey'),
})

export const listOfIds = (input: Input, name: string) => {
  const ids = input.list(name).map(Number)
  return ids.length > 0 ? JSON.stringify(ids) : undefined
}

/** What the panels of all goods reports offer. Only the names of the two ranges differ. */
export const chosenGoods = (
  input: Input,
  [createdFrom, createdUntil, updatedFrom, updatedUntil]: readonly [string, string, string, string],
): LineFilters => ({
  blandId: input.number('blandId'),
  isOnSale: input.number('isOnSale'),
  specs: input.text('specs'),
  createdFrom: readTime(input, createdFrom),
  createdUntil: untilEnd(readTime(input, createdUntil)),
  updatedFrom: readTime(input, updatedFrom),
  updatedUntil: untilEnd(readTime(input, updatedUntil)),
  fromSupplier: input.number('supplierId'),
})

export const GOODS_TIMES = [
  'goodsCreateTimeBegin',
  'goodsCreateTimeEnd',
  'goodsUpdateTimeBegin',
  'goodsUpdateTimeEnd',
] as const
