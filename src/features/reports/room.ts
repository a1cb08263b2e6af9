/*
 * Registers the reports with the platform: the screens that can be opened and the functions that
 * lead to them. The screens are merged from the lists of the subfolders, while the functions are
 * written out here, each with its name, hint, drawing, heading and target state. The drawings are
 * imported with `?raw`, which gives the SVG source as a string instead of an address. Settings
 * take part through two small functions that decide about the entries for shifts and for store
 * documents.
 */
import arrowsLeftRight from '@phosphor-icons/core/duotone/arrows-left-right-duotone.svg?raw'
import camera from '@phosphor-icons/core/duotone/security-camera-duotone.svg?raw'
import chartBar from '@phosphor-icons/core/duotone/chart-bar-duotone.svg?raw'
import chartLineUp from '@phosphor-icons/core/duotone/chart-line-up-duotone.svg?raw'
import chartPieSlice from '@phosphor-icons/core/duotone/chart-pie-slice-duotone.svg?raw'
import coins from '@phosphor-icons/core/duotone/coins-duotone.svg?raw'
import listChecks from '@phosphor-icons/core/duotone/list-checks-duotone.svg?raw'
import notebook from '@phosphor-icons/core/duotone/notebook-duotone.svg?raw'
import parcel from '@phosphor-icons/core/duotone/package-duotone.svg?raw'
import percent from '@phosphor-icons/core/duotone/percent-duotone.svg?raw'
import presentationChart from '@phosphor-icons/core/duotone/presentation-chart-duotone.svg?raw'
import qrCode from '@phosphor-icons/core/duotone/qr-code-duotone.svg?raw'
import ranking from '@phosphor-icons/core/duotone/chart-bar-horizontal-duotone.svg?raw'
import scales from '@phosphor-icons/core/duotone/scales-duotone.svg?raw'
import swap from '@phosphor-icons/core/duotone/swap-duotone.svg?raw'
import trayArrowDown from '@phosphor-icons/core/duotone/tray-arrow-down-duotone.svg?raw'
import trayArrowUp from '@phosphor-icons/core/duotone/tray-arrow-up-duotone.svg?raw'
import trendUp from '@phosphor-icons/core/duotone/trend-up-duotone.svg?raw'
import turning from '@phosphor-icons/core/duotone/arrows-clockwise-duotone.svg?raw'
import usersThree from '@phosphor-icons/core/duotone/users-three-duotone.svg?raw'
import walker from '@phosphor-icons/core/duotone/person-simple-walk-duotone.svg?raw'
import { setting } from '@/domain/company/settings'
import {
  financeStatistics,
  purchaseStatistics,
  saleBusiness,
  saleStatistics,
  storeStatistics,
  wholeStatistics,
} from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'
import { countReportScreens } from './counts/screens'
import { ownScreens } from './screens'
import { purchaseReportScreens } from './purchases/screens'
import { saleReportScreens } from './sales/screens'
import { passageReportScreens } from './storeDocuments/screens'
import { transferReportScreens } from './transfers/screens'

/**
 * Used as `isListed` by the reports on goods going out and coming in, so both depend on the same
 * setting. It is handed over as a function and not called here, because a value taken while the
 * module loads would be fixed from then on and could not follow the setting.
 */
const keepsStoreDocuments = () => setting('woutOrWinStore')

/**
 * Turned round on purpose: `entranceHide` asks whether to hide, whereas `isListed` above asks
 * whether to show. With the setting on this gives false and the entries for shift change and train
 * reconciliation stay; with it off or not set it gives true. Take care not to swap the two
 * functions, as both return something that passes for a yes or no.
 */
const hasNoShifts = () => !setting('shiftAndTrainAccounting')

/**
 * A function reaches its screen only by the text in `state`, so renaming a state means changing it
 * here too. Reports with several dimensions have one entry, which names the dimension to start
 * with: the purchase report starts by goods, and its other states are reached from within. Among
 * the merged screens a later list silently replaces an equal name of an earlier one, so names have
 * to be unique across the subfolders. The entries stand in ascending `place`, and `key` and
 * `hashValue` occur once each, whereas drawings may repeat. `satisfies` checks the shape but keeps
 * the precise type.
 */
export default {
  screens: {
    ...ownScreens,
    ...purchaseReportScreens,
    ...saleReportScreens,
    ...countReportScreens,
    ...transferReportScreens,
    ...passageReportScreens,
  },
  // prettier-ignore
  functions: [
    { key: 'CHANGESHIFTS', hashValue: '82', name: '交接班', hint: '清点、交货', drawing: swap, state: 'eventmenu.changeShifts', heading: saleBusiness, place: 180, entranceHide: hasNoShifts },
    { key: 'TRAINRECONCILIATION', hashValue: '83', name: '车次对账', hint: '接班到交班', drawing: scales, state: 'eventmenu.trainReconciliation', heading: saleBusiness, place: 190, entranceHide: hasNoShifts },
    { key: 'OPERATEDETAIL', hashValue: '60', name: '经营概况', hint: '生意怎么样', drawing: chartPieSlice, state: 'eventmenu.operateDetail', heading: wholeStatistics, place: 570 },
    { key: 'BUSINESSSTATISTICAL', hashValue: '121', name: '经营统计', hint: '利润、排行', drawing: presentationChart, state: 'eventmenu.businessStatistical', heading: wholeStatistics, place: 580 },
    { key: 'REVENUEREPORT', hashValue: '122', name: '营收报表', hint: '卖了、收了', drawing: coins, state: 'eventmenu.revenueReport', heading: wholeStatistics, place: 590 },
    { key: 'CUSTOMERANALYSIS', hashValue: '123', name: '客户分析', hint: '谁常来买', drawing: usersThree, state: 'eventmenu.customerAnalysis', heading: saleStatistics, place: 600 },
    { key: 'SALEREPORT', hashValue: '61', name: '销售报表', hint: '什么卖得好', drawing: chartLineUp, state: 'eventmenu.saleReportByGoods', heading: saleStatistics, place: 620 },
    { key: 'SALESSTATISTICS', hashValue: '126', name: '销售统计', hint: '卖给了谁', drawing: ranking, state: 'eventmenu.salesStatistics', heading: saleStatistics, place: 630 },
    { key: 'PROFITANALYSIS', hashValue: '120', name: '利润分析', hint: '赚了多少', drawing: percent, state: 'eventmenu.profitAnalysis', heading: saleStatistics, place: 640 },
    { key: 'SALEVOLUMECHART', hashValue: '131', name: '销量走势', hint: '每天卖多少', drawing: trendUp, state: 'eventmenu.saleVolumeChart', heading: saleStatistics, place: 650, authority: 'totalSaleReportView' },
    { key: 'PROFITCHART', hashValue: '132', name: '毛利分析', hint: '哪些最赚钱', drawing: chartBar, state: 'eventmenu.statisticalChartProfit', heading: saleStatistics, place: 660 },
    { key: 'TURNOVERCHART', hashValue: '133', name: '周转率', hint: '货卖得快慢', drawing: turning, state: 'eventmenu.turnOverRateChart', heading: storeStatistics, place: 670 },
    { key: 'PASSENGERVOLUME', hashValue: '134', name: '客流统计', hint: '多少人进店', drawing: walker, state: 'eventmenu.passengerVolume', heading: wholeStatistics, place: 680 },
    { key: 'MONITOR', hashValue: '135', name: '门店监控', hint: '看店、看客流', drawing: camera, state: 'eventmenu.monitorMain', heading: wholeStatistics, place: 690 },
    { key: 'GOODSANALYSIS', hashValue: '140', name: '商品分析', hint: '热销、滞销', drawing: chartBar, state: 'eventmenu.unmarketableOrHotGoods', heading: saleStatistics, place: 700 },
    { key: 'PROFITCONTRIBUTION', hashValue: '141', name: '利润贡献', hint: '谁在赚钱', drawing: coins, state: 'eventmenu.profitContribution', heading: saleStatistics, place: 710 },
    { key: 'RECENTSALES', hashValue: '142', name: '商品销量', hint: '近来卖了多少', drawing: chartLineUp, state: 'eventmenu.goodsAnalyse', heading: saleStatistics, place: 720 },
    { key: 'RETURNVISITS', hashValue: '143', name: '回访记录', hint: '聊了什么', drawing: notebook, state: 'eventmenu.returnVisitRecord', heading: saleStatistics, place: 730 },
    { key: 'PURCHASEREPORT', hashValue: '62', name: '采购报表', hint: '进了什么货', drawing: listChecks, state: 'eventmenu.purchaseReportByGoods', heading: purchaseStatistics, place: 740 },
    { key: 'PURCHASEVSSALE', hashValue: '127', name: '进销对比', hint: '进多少、卖多少', drawing: arrowsLeftRight, state: 'eventmenu.purchaseVsSaleList', heading: purchaseStatistics, place: 750 },
    { key: 'STOREREPORT', hashValue: '150', name: '盘点报表', hint: '盘盈、盘亏', drawing: scales, state: 'eventmenu.storeReportDetail', heading: storeStatistics, place: 760 },
    { key: 'TRANSFERREPORT', hashValue: '151', name: '调拨报表', hint: '仓库间调了啥', drawing: swap, state: 'eventmenu.transferReportDetail', heading: storeStatistics, place: 770 },
    { key: 'OUTSTOREREPORT', hashValue: '152', name: '出库报表', hint: '出了、待出', drawing: trayArrowUp, state: 'eventmenu.outStoreReportDetail', heading: storeStatistics, place: 780, isListed: keepsStoreDocuments },
    { key: 'INSTOREREPORT', hashValue: '153', name: '入库报表', hint: '到了、待到', drawing: trayArrowDown, state: 'eventmenu.inStoreReportDetail', heading: storeStatistics, place: 790, isListed: keepsStoreDocuments },
    { key: 'GOODSSUMMARYREPORT', hashValue: '154', name: '商品汇总', hint: '进、销、存', drawing: parcel, state: 'eventmenu.goodsSummaryReport', heading: storeStatistics, place: 800 },
    { key: 'PAYMENTRECORD', hashValue: '125', name: '收款流水', hint: '扫码、刷卡', drawing: qrCode, state: 'eventmenu.paymentRecord', heading: financeStatistics, place: 820 },
  ],
} satisfies Room
