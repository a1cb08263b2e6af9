import { offerSmsPackages } from '@/features/marketing/smsPackages'
import type { SmsAccount } from './types'

/** How many messages are left, with the way to more. */
export const balanceFigure = ({ remainTimes }: Partial<SmsAccount>) => ({
  label: '剩余短信',
  text: remainTimes == null ? undefined : `${remainTimes} 条`,
  onTap: offerSmsPackages,
})
