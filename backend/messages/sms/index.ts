/*
 * Joins the parts of the SMS service into one area: tables, seed data, endpoints and the work to
 * catch up on. It also adds the carrier's section, where messages are bought, waiting plans are
 * sent early and the trial invitation is made. Its actions work on the same tables as the
 * endpoints, so a top-up shows in the account at once.
 */
import { html } from 'hono/html'
import type { Area, OutsideSection } from '../../frame/area'
import { refuse } from '../../frame/replies'
import { byHandEndpoints } from './byHand'
import { campaignEndpoints, sendPlans } from './campaigns'
import { categoryEndpoints } from './categories'
import { documentEndpoint } from './document'
import { recordEndpoints } from './records'
import { smsSchema } from './schema'
import { furnishSms, seedSms } from './seed'
import { accountOf } from './sending'
import { sendSmartSms } from './smartSends'

const MOST_AT_ONCE = 100_000

/** The carrier sells messages, and its clock can be put forward. */
const carrier: OutsideSection = {
  id: 'sms',
  title: '短信',
  render({ db, form }) {
    const plans = db.value<number>('SELECT count(*) FROM smsPlans')
    return html`<p>短信余额 ${accountOf(db)?.remainTimes ?? 0} 条，等待定时发送 ${plans} 批</p>
      ${form(
        'topUp',
        '充值',
        html`<input name="count" type="number" min="1" value="500" aria-label="充值条数" />`,
      )}
      ${form('sendPlans', '立即发送全部定时短信')} ${form('invite', '邀请免费试用智能短信')}`
  },
  actions: {
    topUp({ db, input }) {
      // A fraction is cut off, so 2.7 buys 2, and a missing count becomes 0 and is refused.
      const count = Math.floor(input.number('count') ?? 0)
      if (count < 1 || count > MOST_AT_ONCE) refuse(`请输入 1 到 ${MOST_AT_ONCE} 的条数`)
      // The UPDATE below would change nothing in an empty table. The other columns have defaults,
      // with a balance of 0.
      if (!accountOf(db)) db.insert('smsAccount', { signName: '' })
      db.run('UPDATE smsAccount SET remainTimes = remainTimes + ?', count)
      return `已充值 ${count} 条`
    },
    // With the largest safe integer as the limit, each waiting plan counts as due, whatever its
    // time.
    sendPlans: ({ db }) => `已发送 ${sendPlans(db, Number.MAX_SAFE_INTEGER)} 批定时短信`,
    invite({ db }) {
      db.run('UPDATE smsInvitation SET isInvited = 1')
      return '已邀请，开销售单时会收到邀请'
    },
  },
}

/** The cloud's SMS service: what a company sends to its clients, and what it is charged. */
export const smsServiceArea: Area = {
  schema: smsSchema,
  furnish: furnishSms,
  seed: seedSms,
  endpoints: [
    documentEndpoint,
    ...categoryEndpoints,
    ...campaignEndpoints,
    ...recordEndpoints,
    ...byHandEndpoints,
  ],
  catchUp(db) {
    sendSmartSms(db)
    sendPlans(db)
  },
  resets: [{ client: ['smsPlans', 'smsBills', 'smsBatches', 'smartSmsEvents'] }],
  outside: [carrier],
}
