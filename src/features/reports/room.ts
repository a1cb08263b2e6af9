import type { Room } from '@/foundation/platform'
import { chartScreens } from './charts/screens'
import { countReportScreens } from './counts/screens'
import { deviceScreens } from './devices/screens'
import { clientSalesScreens } from './clientSales/screens'
import { goodsReportScreens } from './goods/screens'
import { goodsSummaryScreens } from './goodsSummary/screens'
import { overviewScreens } from './overviewScreens'
import { profitScreens } from './profit/screens'
import { purchaseReportScreens } from './purchases/screens'
import { saleReportScreens } from './sales/screens'
import { salesStatisticsScreens } from './salesStatistics/screens'
import { shiftScreens } from './shifts/screens'
import { passageReportScreens } from './storeDocuments/screens'
import { transferReportScreens } from './transfers/screens'

export default {
  screens: {
    ...overviewScreens,
    ...profitScreens,
    ...shiftScreens,
    ...chartScreens,
    ...deviceScreens,
    ...clientSalesScreens,
    ...goodsReportScreens,
    ...purchaseReportScreens,
    ...saleReportScreens,
    ...salesStatisticsScreens,
    ...countReportScreens,
    ...transferReportScreens,
    ...passageReportScreens,
    ...goodsSummaryScreens,
  },
} satisfies Room
