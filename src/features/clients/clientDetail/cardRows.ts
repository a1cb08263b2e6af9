/*
 * Builds the rows for a client's member card and coupons, each a label, a text and a tap handler.
 * The card number row falls back to a placeholder text when she has none, and the coupon row marks
 * 'clients' stale only once coupons were given.
 */
import { markStale } from '@/foundation/platform'
import type { Detail } from '@/foundation/widgets'
import { modifyCardNumber } from '../memberCard/cardNumber'
import { openClaimPage } from '../memberCard/claimPage'
import { couponSending } from '../couponSending'
import { shareMemberCard } from '../memberCardSharing'
import type { Client } from '../types'
import type { ClientInfo } from './clientDetailCtrl'

const showCoupons = async ({ id, clientName }: Client) => {
  // The first await yields the coupon feature, the second its answer. If there is no feature,
  // wasGiven is undefined and nothing is marked stale.
  const wasGiven = await (await couponSending())?.showReceivedCoupons({ id, clientName })
  if (wasGiven) markStale('clients')
}

/** Her member card and her coupons, and the ways to give her both. */
export const cardRows = ({ client, serialCardNumber }: ClientInfo): Detail[] => [
  {
    label: '会员卡号',
    text: serialCardNumber || '还没有',
    onTap: () => modifyCardNumber(client.id, serialCardNumber),
  },
  { label: '发会员卡', text: '分享给客户', onTap: shareMemberCard },
  { label: '扫码领卡', text: '出示二维码', onTap: () => openClaimPage() },
  { label: '优惠券', text: '查看、发放', onTap: () => showCoupons(client) },
]
