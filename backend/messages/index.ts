import { joinAreas } from '../frame/area'
import { smsServiceArea } from './sms'

export const messagesArea = joinAreas(smsServiceArea)
