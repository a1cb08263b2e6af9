/*
 * Renders the part of the outside page where a client takes a running coupon or the member card,
 * and carries out both. Each form names an action below, and its select fields come back to that
 * action as clientId and couponId. The actions leave the rules to giveCoupons and claimCard and
 * return the message to show.
 */
import { html } from 'hono/html'
import type { OutsideSection } from '../../frame/area'
import { CouponStatus } from '@/features/marketing/coupons/types'
import type { Database } from '../../frame/database'
import { claimCard } from '../card/cardNumbers'
import { findCard } from '../card/memberCard'
import { giveCoupons } from './giving'
import { couponsInStatus, toCoupon } from './records'

export const CLAIMS_SECTION = 'claims'

/**
 * Offers clients with status 1. The select has no visible caption, so the label names it for
 * screen readers.
 */
function chooseClient(db: Database, label: string) {
  const clients = db.all<{ id: number; clientName: string }>(
    'SELECT id, clientName FROM clients WHERE status = 1 ORDER BY id',
  )
  return html`<select name="clientId" aria-label="${label}">
    ${clients.map(({ id, clientName }) => html`<option value="${id}">${clientName}</option>`)}
  </select>`
}

/** What a client sees who opens the link to a coupon or to the member card. */
export const claimsSection: OutsideSection = {
  id: CLAIMS_SECTION,
  title: '优惠券与会员卡',
  // Each form gives way to a note when it has nothing to offer: no running coupon, or a member
  // card whose status is not 1.
  render({ db, form }) {
    const coupons = couponsInStatus(db, CouponStatus.running).map(toCoupon)
    const fields = html`${chooseClient(db, '领券客户')}
      <select name="couponId" aria-label="优惠券">
        ${coupons.map(
          ({ id, couponName, shareTitle }) =>
            html`<option value="${id}">${couponName}（${shareTitle}）</option>`,
        )}
      </select>`
    return html`<small>客户点开优惠券或会员卡的链接后，在这里领取。</small> ${
        coupons.length > 0
          ? form('takeCoupon', '领取优惠券', fields)
          : html`<p>现在没有可以领取的优惠券。</p>`
      }
      ${
        findCard(db)?.status === 1
          ? form('takeCard', '领取会员卡', chooseClient(db, '领卡客户'))
          : html`<p>会员卡还没有开启。</p>`
      }`
  },
  actions: {
    // A client who already holds the coupon is refused inside giveCoupons, so the message is
    // reached after a real handover.
    takeCoupon({ db, input }) {
      giveCoupons(db, [input.requiredNumber('couponId')], [input.requiredNumber('clientId')])
      return '已领取，优惠券在账户里'
    },
    takeCard: ({ db, input }) =>
      `已领取，会员卡号 ${claimCard(db, input.requiredNumber('clientId'))}`,
  },
}
