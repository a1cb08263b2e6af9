import { joinAreas } from '../frame/area'
import { customerServiceArea } from './customerService'
import { shopDocumentsSchema } from './documents'
import { frontArea } from './front'
import { homeArea } from './home'
import { paymentsArea } from './payments'
import { shopRecordArea } from './shopRecord'
import { visitorsArea } from './visitors'

/** The micro-shop's home and settings. */
export const shopSettingsArea = joinAreas(
  { schema: shopDocumentsSchema },
  shopRecordArea,
  frontArea,
  paymentsArea,
  customerServiceArea,
  visitorsArea,
  homeArea,
)
