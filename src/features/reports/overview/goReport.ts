/*
 * Makes the links from the overview's figures to the reports behind them. `TARGETS` pairs a screen
 * with the right it needs, and `leadTo` combines that with a function for the parameters. Because
 * `query` and `selectPeriod` come in as functions too, the period is not fixed when the links are
 * built. The links for a client or a salesperson are made per row, the others once.
 */
import { leadTo, type DrillDownTarget } from '../drillDown'
import type { ClientDebt, OverviewQuery, SalerPerformance } from './types'

/**
 * `satisfies` checks the entries against `DrillDownTarget` but keeps their literal names, which a
 * plain type annotation would widen.
 */
const TARGETS = {
  financialCash: { stateName: 'eventmenu.accountFinanceRecord', accResource: 'financeManView' },
  saleProfit: { stateName: 'eventmenu.profitAnalysis', accResource: 'saleReportView' },
  saleReport: { stateName: 'eventmenu.saleReportDetail', accResource: 'saleReportView' },
  purchaseReport: {
    stateName: 'eventmenu.purchaseReportDetail',
    accResource: 'purchaseReportView',
  },
  salesStatistics: { stateName: 'eventmenu.customerAnalysis', accResource: 'clientProfileView' },
  clientDetail: { stateName: 'eventmenu.clientDebtDetail', accResource: 'clientFinanceManView' },
  hotSellingGoods: {
    stateName: 'eventmenu.unmarketableOrHotGoods',
    accResource: 'hotOrUnsaleGoodsSaleVolumeView',
  },
  salerPerformance: { stateName: 'eventmenu.saleReportBySaleMan', accResource: 'saleReportView' },
} as const satisfies Record<string, DrillDownTarget>

/** The period as the overview shows it: its kind, with its label. */
export interface ShownPeriod {
  key: string
  name: string
}

/** The taps that look behind the overview's figures, each on the period that is shown. */
export function useReportLinks(query: () => OverviewQuery, selectPeriod: () => ShownPeriod) {
  /** What the figures were made of: the period, and every store. */
  const shown = () => {
    const { beginTime, endTime } = query()
    return { beginTime, endTime, storeId: null }
  }
  // The same two ends as in `shown`, under the names that the finance screens take. Mixing the two
  // would hand over times under keys the target does not read.
  const ofFlow = () => ({ createTimeBegin: query().beginTime, createTimeEnd: query().endTime })
  const ofReport = () => ({ ...shown(), fromPage: 'businessOverview' })

  return {
    financialCash: leadTo(TARGETS.financialCash, ofFlow),
    saleProfit: leadTo(TARGETS.saleProfit, ofReport),
    saleReport: leadTo(TARGETS.saleReport, ofReport),
    purchaseReport: leadTo(TARGETS.purchaseReport, ofReport),
    salesStatistics: leadTo(TARGETS.salesStatistics, () => ({ tabKey: 'overview', storeId: null })),
    hotSellingGoods: leadTo(TARGETS.hotSellingGoods, () => ({
      tabKey: 'hotGoods',
      selectPeriod: { ...selectPeriod() },
      ...shown(),
    })),
    // Without an id there is no link, so the result is undefined instead of a function. Only
    // undefined is refused: an id of 0 or null still leads on.
    clientDetail: ({ clientId, clientName }: Pick<ClientDebt, 'clientId' | 'clientName'>) =>
      clientId === undefined
        ? undefined
        : leadTo(TARGETS.clientDetail, () => ({
            oppositeSideId: clientId,
            clientName,
            ...ofFlow(),
          })),
    // The period and origin are those of the other reports, with the person added as `val` and
    // `text`. A row without a user id gets no link.
    salerPerformance: ({ userId, realName }: SalerPerformance) =>
      userId === undefined
        ? undefined
        : leadTo(TARGETS.salerPerformance, () => ({
            ...ofReport(),
            salerInfo: { text: realName, val: userId },
          })),
  }
}

/**
 * Derived from the function, so a new link becomes part of the type by itself.
 */
export type ReportLinks = ReturnType<typeof useReportLinks>
