import { joinAreas } from '../frame/area'
import { chartEndpoints } from './charts'
import { clientActivityEndpoints } from './clientActivity'
import { clientProfileEndpoints } from './clientProfile'
import { detailsEndpoints } from './details'
import { devicesArea } from './devices'
import { goodsStatisticsEndpoints } from './goodsStatistics'
import { goodsAnalysisEndpoints } from './goodsAnalysis'
import { operatingEndpoints } from './operating'
import { overviewEndpoints } from './overview'
import { paymentEndpoints } from './payments'
import { profitEndpoints } from './profit'
import { purchaseListEndpoints } from './purchaseLists'
import { revenueEndpoints } from './revenue'
import { saleListEndpoints } from './saleLists'
import { shiftsArea } from './shifts'
import { stockReportEndpoints } from './stock'

/** Whatever they count comes from the books: no report keeps figures of its own. */
export const reportsArea = joinAreas(
  {
    endpoints: [
      ...saleListEndpoints,
      ...purchaseListEndpoints,
      ...overviewEndpoints,
      ...detailsEndpoints,
      ...operatingEndpoints,
      ...clientProfileEndpoints,
      ...clientActivityEndpoints,
      ...revenueEndpoints,
      ...paymentEndpoints,
      ...profitEndpoints,
      ...stockReportEndpoints,
      ...chartEndpoints,
      ...goodsStatisticsEndpoints,
      ...goodsAnalysisEndpoints,
    ],
  },
  shiftsArea,
  devicesArea,
)
