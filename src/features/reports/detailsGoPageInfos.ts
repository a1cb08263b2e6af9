import type { Right } from '@/foundation/core/constants/rights'
import type { ScreenName } from '@/foundation/platform/screens'

const target = <Type extends string>(type: Type, stateName: string, accResource: Right) =>
  ({ [type]: { type, stateName, accResource } }) as Record<
    Type,
    { type: Type; stateName: string; accResource: Right }
  >

/** These areas differ in the filter that is passed with them. */
const intoFlow = <Type extends string>(type: Type) =>
  target(type, 'eventmenu.accountFinanceRecord' satisfies ScreenName, 'financeManView')

/** For each area of the business details: the screen behind its figure, and the right it takes. */
export const detailsGoPageInfos = {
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
