/*
 * Turns the shop's member card into the body that is sent to WeChat, with each level as one line
 * of the privileges. Without a card there is no form, and the caller then sends the user to open
 * one.
 */
import type { MemberCardInfo } from '@/features/clients/memberCard/types'
import { withScheme } from '@/foundation/services/slots/api'
import { levelText } from '../levelText'
import type { WechatCardForm } from '../wechatTypes'

/**
 * Matters only for the first submission: sendWechatCard drops the sku once the card exists.
 */
const MOST_COPIES = 100_000_000

/** The shop's card in the form in which WeChat takes it. */
export function cardForm(
  { card, levels, phone }: MemberCardInfo,
  merchantId: number,
): WechatCardForm | undefined {
  if (!card) return undefined
  return {
    backgroundPicUrl: card.cardPic,
    prerogative: levels.map(levelText).join('\n'),
    baseInfo: {
      logoUrl: withScheme(card.shopLog),
      title: card.cardName,
      notice: card.useTip,
      description: card.useTip,
      servicePhone: phone,
      brandName: card.shopName,
      sku: { quantity: MOST_COPIES },
      subMerchantInfo: { merchantId },
    },
  }
}
