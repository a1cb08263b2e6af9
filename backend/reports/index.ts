import { joinAreas } from '../frame/area'
import { saleListEndpoints } from './saleLists'
import { shiftsArea } from './shifts'

/** Whatever they count comes from the books: no report keeps figures of its own. */
export const reportsArea = joinAreas({ endpoints: [...saleListEndpoints] }, shiftsArea)
