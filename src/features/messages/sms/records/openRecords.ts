import { defineWindow } from '@/foundation/platform'
import type { SmsDocument } from '../types'
import type { KeptSearch } from './sendRecordsCtrl'

const openBills = defineWindow(() => import('./SendRecords.vue'))
const openPlans = defineWindow(() => import('./ScheduledSends.vue'))

/** Without the service's document, records cannot be narrowed to a category. */
export const openSendRecords = (kept: KeptSearch, document?: SmsDocument) =>
  openBills({ kept, document })
export const openScheduledSends = (document?: SmsDocument) => openPlans({ document })
