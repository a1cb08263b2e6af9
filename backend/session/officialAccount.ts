/*
 * Tracks whether the company has authorised its official account, which is so as long as the table
 * holds a row. The outside section grants or withdraws this, the seed grants it for some shops,
 * and the app reads the result. For granting, the app gets a link to that outside section.
 */
import { html } from 'hono/html'
import type { PlatformInfo } from '@/foundation/services/sharing/officialAccount'
import { type Area, endpoint, type OutsideSection } from '../frame/area'
import type { Database } from '../frame/database'
import { OUTSIDE_PATH } from '../frame/outside'
import { ok } from '../frame/replies'
import { companyOf } from './company'
import { miniProgramCode } from './miniProgram'

/** Whether the company lets the maker send through its official account. */
export const isAccountAuthorized = (db: Database) =>
  db.value('SELECT 1 FROM officialAccount') !== undefined

/**
 * Without a row the answer is the flag alone. With one, the principal is the company's current
 * name, while the nickname is the one stored at authorisation, so the two can differ after a
 * rename.
 */
function authInfo(db: Database): PlatformInfo {
  const account = db.get<{ nickName: string }>('SELECT nickName FROM officialAccount')
  if (!account) return { unauthorized: 1 }
  return { unauthorized: 0, headImg: '', principalName: companyOf(db).comName, ...account }
}

/**
 * Serves as the section's id and as the fragment of the authorisation link, so the link lands on
 * this section.
 */
const SECTION = 'officialAccount'

/**
 * Inserts without looking for an existing row, and the table has no constraint against a second
 * one, so the caller must check first.
 */
export const authorizeAccount = (db: Database) =>
  db.insert('officialAccount', { nickName: companyOf(db).comName })

const section: OutsideSection = {
  id: SECTION,
  title: '微信：公众号授权',
  render: ({ db, form }) =>
    isAccountAuthorized(db)
      ? html`<p>公众号已授权</p>
          ${form('withdraw', '解除授权')}`
      : html`<p>公众号尚未授权</p>
          ${form('grant', '管理员扫码授权')}`,
  actions: {
    grant({ db }) {
      // Granting twice keeps the single row and gives the same answer.
      if (!isAccountAuthorized(db)) authorizeAccount(db)
      return '公众号已授权'
    },
    withdraw({ db }) {
      db.run('DELETE FROM officialAccount')
      return '已解除授权'
    },
  },
}

/** The company's official account, as far as WeChat lets others see it. */
export const officialAccountArea: Area = {
  // At most one row, while the account is authorised.
  schema: 'CREATE TABLE officialAccount (nickName TEXT NOT NULL);',
  // The company row must exist by now, since its name is copied. Shops other than these two start
  // unauthorised.
  seed(db, { shop }) {
    if (shop === 'web' || shop === 'experience') authorizeAccount(db)
  },
  endpoints: [
    endpoint('/admin/inner/wechat/componentAuthInfo/getAuthInfo.ac', ({ db }) => ok(authInfo(db))),
    endpoint(
      '/push/wechat/zel/componentAuthInfo/getAuthUrl.ac',
      'marketingManagementEdit',
      ({ origin, shop }) => ok(`${origin}${OUTSIDE_PATH}?shop=${shop}#${SECTION}`),
    ),
    endpoint(
      '/push/wechat/zel/componentUser/createWechatQrCodeWithUserInfo.ac',
      async ({ db, user }) =>
        Response.json(
          ok(await miniProgramCode(`follow?cid=${companyOf(db).id}&userId=${user.id}`)),
        ),
    ),
  ],
  outside: [section],
}
