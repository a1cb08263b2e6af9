import { joinAreas } from '../frame/area'
import { chartEndpoints } from './charts'
import { clientActivityEndpoints } from './clients/clientActivity'
import { clientProfileEndpoints } from './clients/clientProfile'
import { detailsEndpoints } from './details'
import { devicesArea } from './devices'
import { goodsStatisticsEndpoints } from './goods/goodsStatistics'
import { goodsAnalysisEndpoints } from './goods/goodsAnalysis'
import { operatingEndpoints } from './operating'
import { overviewEndpoints } from './overview'
import { paymentEndpoints } from './payments'
import { profitEndpoints } from './profit'
import { purchaseListEndpoints } from './lists/purchaseLists'
import { revenueEndpoints } from './revenue'
import { saleListEndpoints } from './lists/saleLists'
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
