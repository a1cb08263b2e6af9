import { defineWindow } from '@/foundation/platform'
import type { SmsDocument } from '../../smsTypes'

const openBills = defineWindow(() => import('./SendRecords.vue'))
const openPlans = defineWindow(() => import('./ScheduledSends.vue'))

/** Without the service's document, records cannot be narrowed to a category. */
export const openSendRecords = (document?: SmsDocument) => openBills({ document })
export const openScheduledSends = (document?: SmsDocument) => openPlans({ document })
