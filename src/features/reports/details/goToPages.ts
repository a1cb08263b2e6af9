import { getEnabledStockStorehouses } from '@/domain/company/api'
import type { Right } from '@/foundation/core/constants/rights'
import { whileHere } from '@/foundation/platform'
import type { ScreenName, ScreenParams } from '@/foundation/platform/screens'
import { leadTo } from '../drillDown'
import type { DetailsQuery, MoneyRow } from './types'

const target = <Type extends string>(type: Type, stateName: string, accResource: Right) =>
  ({ [type]: { type, stateName, accResource } }) as Record<
    Type,
    { type: Type; stateName: string; accResource: Right }
  >

/** These areas differ in the filter that is passed with them. */
const intoFlow = <Type extends string>(type: Type) =>
  target(type, 'eventmenu.accountFinanceRecord' satisfies ScreenName, 'financeManView')

/** For each area of the business details: the screen behind its figure, and the right it takes. */
const detailsGoPageInfos = {
  ...target('saleReportDetail', 'eventmenu.saleReportDetail', 'saleReportView'),
  ...target('purchaseReportDetail', 'eventmenu.purchaseReportDetail', 'purchaseReportView'),
  ...target('storeReportDetail', 'eventmenu.storeReportDetail', 'storeReportView'),
  ...target('transferReportDetail', 'eventmenu.transferReportDetail', 'tranfersReportView'),
  ...target('stockSearch', 'eventmenu.stockSearch', 'goodsStoredView'),
  ...intoFlow('accountItemTotal'),
  ...intoFlow('accountItem'),
  ...intoFlow('accountTotal'),
  ...intoFlow('account'),
}

/** The blocks' query, with the name of its store. */
export interface AskedDetails extends DetailsQuery {
  storeName?: string
}

type Area = keyof typeof detailsGoPageInfos

/** These reports can be narrowed to the store whose figures were left. */
const OF_STORES: readonly Area[] = [
  'saleReportDetail',
  'purchaseReportDetail',
  'storeReportDetail',
  'transferReportDetail',
]

/** What the screen behind an area is opened on: the period that was just left, and the row's record or kind. */
export function paramsOf(
  area: Area,
  { beginTime, endTime, storeId, storeName }: AskedDetails,
  item?: Pick<MoneyRow, 'id' | 'name'>,
): object {
  const { stateName } = detailsGoPageInfos[area]
  return {
    beginTime,
    endTime,
    fromPage: 'businessDetails',
    ...(OF_STORES.includes(area) && { storeId, storeName }),
    ...(area === 'storeReportDetail' && item && { filters: { profitStatus: item.id } }),
    ...(stateName === 'eventmenu.accountFinanceRecord' && {
      createTimeBegin: beginTime,
      createTimeEnd: endTime,
    }),
    ...(area === 'account' && item && { accountId: item.id, accountName: item.name }),
    ...(area === 'accountItem' && item && { businessItem: item.id, businessItemName: item.name }),
  }
}

/** The stock can be narrowed to one warehouse: to the shop's, where it has no other. */
async function stockOf({ storeId }: AskedDetails): Promise<ScreenParams['eventmenu.stockSearch']> {
  const storehouses = storeId === null ? [] : await whileHere(getEnabledStockStorehouses())
  const own = storehouses.filter((storehouse) => storehouse.storeId === storeId)
  return { saleDepot: own.length === 1 ? own[0] : null }
}

/** The taps that look behind the areas. Those whose screen the app lacks are left out. */
export const useAreaLinks =
  (query: () => AskedDetails) => (area: Area, item?: Pick<MoneyRow, 'id' | 'name'>) =>
    item && item.id === undefined
      ? undefined
      : leadTo(detailsGoPageInfos[area], () =>
          area === 'stockSearch' ? stockOf(query()) : paramsOf(area, query(), item),
        )
