import { idsIn } from '../../books/catalogue/search'
import type { LineFilters } from '../../books/lineReport'
import type { Call } from '../../frame/area'
import { readTime } from '../../frame/days'

/** What the panels of all reports on stock offer. */
export const askedLines = ({ input }: Call): LineFilters => ({
  begin: readTime(input, 'beginTime'),
  end: readTime(input, 'endTime'),
  storeId: input.number('storeId'),
  storehouseId: input.number('storeHouseId'),
  handlerId: input.number('handlerId'),
  blandId: input.number('blandId'),
  categoryIds: input.text('categoryId') && idsIn(input.text('categoryId')),
  specs: input.text('specs'),
  goodsSn: input.text('goodsSn'),
  goodsKey: input.text('searchKey'),
})
