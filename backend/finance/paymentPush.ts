/*
 * Plays a customer who scans the shop's payment code. The form's amount goes through takeReceipt
 * with a code that counts as paid, and the answer is a push notice that carries the new receipt's
 * number.
 */
import { html } from 'hono/html'
import { BALANCE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { PAY_CODES } from '../documents/trades'
import type { OutsideSection } from '../frame/area'
import { pushFromOutside } from '../session/maker/pushes'
import { takeReceipt } from './quickReceipts'

/** A customer pays by the shop's own code. It is booked as a quick receipt of the owner's. */
export const payingCustomer: OutsideSection = {
  id: 'paymentPush',
  title: '顾客扫店里的收款码',
  render: ({ form }) =>
    form('pay', '付款并推送', html`<input name="amount" value="12.50" aria-label="金额" />`),
  actions: {
    pay({ db, input }) {
      const amount = input.requiredNumber('amount')
      // LIKE yields 1 or 0, so descending order puts accounts named 微信 first, and the lowest id
      // decides among equals.
      const accounts = `SELECT id FROM accounts WHERE status = 1 AND name != ?
        ORDER BY name LIKE '微信%' DESC, id`
      const accountId = db.value<number>(accounts, BALANCE_ACCOUNT) ?? 0
      const owner = { id: db.value<number>('SELECT id FROM staff WHERE registrantFlag') ?? 0 }
      const request = { amount, accountId, payType: 'barpay', authCode: PAY_CODES.paid } as const
      const { receiptSn, tradeSn } = takeReceipt(db, { ...request, remark: '收款码' }, owner)
      // takeReceipt accepts only cash, barpay and pos, so the trade gets its real way of payment
      // afterwards.
      db.run(`UPDATE trades SET payType = 'wxpayPub' WHERE tradeSn = ?`, tradeSn)
      return pushFromOutside(db, {
        title: '收款通知',
        alert: `收款到账 ${amount.toFixed(2)} 元`,
        path: 'eventmenu.paymentRecord',
        param: receiptSn,
      })
    },
  },
}
