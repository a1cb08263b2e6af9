import { html } from 'hono/html'
import type { OutsideSection } from '../../frame/outside'
import { CouponStatus } from '@/features/marketing/couponTypes'
import { giveCoupons } from './giving'
import { couponsInStatus, toCoupon } from './records'

export const CLAIMS_SECTION = 'claims'

/** What a client sees who opens the link to a coupon. */
export const claimsSection: OutsideSection = {
  id: CLAIMS_SECTION,
  title: '优惠券与会员卡',
  render({ db, form }) {
    const clients = db.all<{ id: number; clientName: string }>(
      'SELECT id, clientName FROM clients WHERE status = 1 ORDER BY id',
    )
    const coupons = couponsInStatus(db, CouponStatus.running).map(toCoupon)
    if (coupons.length === 0) return html`<p>现在没有可以领取的优惠券。</p>`
    const fields = html`<select name="clientId" aria-label="领券客户">
        ${clients.map(({ id, clientName }) => html`<option value="${id}">${clientName}</option>`)}
      </select>
      <select name="couponId" aria-label="优惠券">
        ${coupons.map(
          ({ id, couponName, shareTitle }) =>
            html`<option value="${id}">${couponName}（${shareTitle}）</option>`,
        )}
      </select>`
    return html`<small>客户点开优惠券链接后，在这里领取。</small
      >${form('takeCoupon', '领取优惠券', fields)}`
  },
  actions: {
    takeCoupon({ db, input }) {
      giveCoupons(db, [input.requiredNumber('couponId')], [input.requiredNumber('clientId')])
      return '已领取，优惠券在账户里'
    },
  },
}
