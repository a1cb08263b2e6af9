import type { Area } from '../frame/area'
import { saleListEndpoints } from './saleLists'

/** Whatever they count comes from the books: no report keeps figures of its own. */
export const reportsArea: Area = {
  endpoints: [...saleListEndpoints],
}
