import { defineWindow, whileHere } from '@/foundation/platform'
import { getWechatShortUrl } from '@/foundation/services/sharing/shopLinks'
import type { AnnouncementProps } from './announcementCtrl'

const openWindow = defineWindow(() => import('./SendingWindow.vue'))

/**
 * Gives these coupons to these clients, and offers to tell them. Without the link that such a
 * message carries it does not begin. Answers whether the coupons were given.
 */
export async function openSending(job: Omit<AnnouncementProps, 'smShortUrlWechat'>) {
  const smShortUrlWechat = await whileHere(getWechatShortUrl(job.coupons.map(({ id }) => id)))
  return (await openWindow({ ...job, smShortUrlWechat })) ?? false
}
