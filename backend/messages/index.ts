/*
 * Joins the areas for SMS, the official account, notices, customer chat and batch shares into one
 * exported area.
 */
import { joinAreas } from '../frame/area'
import { batchShareArea } from './batchShare'
import { customerChatArea } from './chat'
import { noticeArea } from './notices'
import { officialAccountArea } from './officialAccount'
import { smsServiceArea } from './sms'

export const messagesArea = joinAreas(
  smsServiceArea,
  officialAccountArea,
  noticeArea,
  customerChatArea,
  batchShareArea,
)
