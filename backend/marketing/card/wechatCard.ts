/*
 * Plays the WeChat side of a shop's member card: the shop files its sub-merchant papers, then
 * submits the card, and both get through review by being read. One row in wechatMerchant and one
 * in wechatCard hold the state. Storing puts a row back to its waiting status; the next read
 * reports that status and then writes the approved one. A card is accepted once both a merchant
 * row and a member card exist, and its id is copied to memberCard.
 */
import type {
  Category,
  SubMerchant,
  WechatCard,
  WechatCardForm,
} from '@/features/marketing/card/wechatTypes'
import { type Area, type Call, endpoint, openEndpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { renderHelpPage } from '../../session/helpPages'
import { releasedVersion } from '../../session/miniProgram'
import { findCard } from './memberCard'

const CATEGORIES: Category[] = [
  {
    primary_category_id: 1,
    category_name: '零售',
    secondary_category: [
      { secondary_category_id: 101, category_name: '超市便利店' },
      { secondary_category_id: 102, category_name: '批发商行' },
    ],
  },
  {
    primary_category_id: 2,
    category_name: '美食',
    secondary_category: [
      { secondary_category_id: 201, category_name: '快餐小吃' },
      { secondary_category_id: 202, category_name: '饮品甜点' },
    ],
  },
]

/** These services answer in an envelope of their own. */
const done = (resultObject: unknown = null) => ({ resultCode: 1, resultMessage: '', resultObject })
/**
 * Code 0 marks a refusal. It is a plain return value, so the handler has to return it itself,
 * whereas refuse breaks off the request.
 */
const refused = (resultMessage: string) => ({ resultCode: 0, resultMessage, resultObject: null })

const SUB_MERCHANT: Shape<SubMerchant> = {
  merchantId: 'number',
  primaryCategoryId: 'number',
  secondaryCategoryId: 'number',
  protocolUrl: 'text',
  agreementMediaUrl: 'text',
  operatorMediaUrl: 'text',
  endTime: 'number',
  depositOriginalId: 'text',
}

/**
 * The status an application gets whenever it is sent, even if an earlier one was approved.
 */
const APPLIED = 'CHECKING'

const findMerchant = (db: Database) =>
  db.get<{ id: number; json: string; status: string }>('SELECT * FROM wechatMerchant')

/**
 * Returns the first problem as a message for the user, or undefined when the application may be
 * stored.
 */
function problemOf(merchant: SubMerchant): string | undefined {
  const category = CATEGORIES.find((one) => one.primary_category_id === merchant.primaryCategoryId)
  // An unknown primary category yields undefined and fails like a wrong pair does: 2 with 201
  // passes, 1 with 201 is refused.
  const isUnder = category?.secondary_category.some(
    (one) => one.secondary_category_id === merchant.secondaryCategoryId,
  )
  if (!isUnder) return '请选择经营类目'
  const papers = [merchant.protocolUrl, merchant.agreementMediaUrl, merchant.operatorMediaUrl]
  if (!papers.every(Boolean)) return '请上传授权函、营业执照和经营者身份证'
  // Compared in milliseconds. A missing or zero endTime counts as expired, and so does the present
  // moment.
  if (!merchant.endTime || merchant.endTime <= Date.now()) return '授权有效期已过'
  return undefined
}

/** Whatever is sent is examined anew. */
function storeMerchant({ db, input, origin }: Call) {
  // The named fields are split off so that they stay out of the stored JSON; id and status have
  // columns of their own.
  const { merchantId, status, reason, shopLogo, ...merchant } =
    input.json<SubMerchant>(SUB_MERCHANT)
  const stored = findMerchant(db)
  // The id may be left out, but one that is sent must be that of the stored row. Before the first
  // application, any nonzero id is refused.
  if (merchantId && merchantId !== stored?.id) return refused('子商户不存在')
  const problem = problemOf(merchant as SubMerchant)
  if (problem) return refused(problem)
  // Pictures kept on this server are stored without its origin: origin + '/a.png' becomes
  // '/a.png'. readMerchant adds the origin of its own request, so the data don't depend on the
  // address in use when they were sent.
  const json = JSON.stringify(merchant).replaceAll(origin, '')
  // Updating in place keeps the merchant's id and holds the table to one row, which findMerchant
  // relies on by asking without a condition.
  if (stored) db.update('wechatMerchant', stored.id, { json, status: APPLIED })
  else db.insert('wechatMerchant', { json, status: APPLIED })
  return done()
}

const MERCHANT_PICTURES = ['protocolUrl', 'agreementMediaUrl', 'operatorMediaUrl'] as const

/** WeChat looks at an application after its state has been read once. */
function readMerchant({ db, origin }: Call) {
  const stored = findMerchant(db)
  if (!stored) return done({ rows: [] })
  const merchant: Required<SubMerchant> = JSON.parse(stored.json)
  for (const name of MERCHANT_PICTURES) {
    // A leading slash shows that the origin was cut off on storing. Full URLs of other hosts stay
    // as they are.
    if (merchant[name].startsWith('/')) merchant[name] = origin + merchant[name]
  }
  // The row was read before this update, so the reply still carries the old status; APPROVED shows
  // from the next read on.
  db.update('wechatMerchant', stored.id, { status: 'APPROVED' })
  // Leaves in seconds though stored in milliseconds: 1,500,000 goes out as 1500.
  const endTime = Math.round(merchant.endTime / 1000)
  const { id: merchantId, status } = stored
  return done({ rows: [{ ...merchant, endTime, merchantId, status, reason: '' }] })
}

interface SentCard {
  cardId?: string
  memberCard: WechatCardForm
}

const CARD: Shape<SentCard> = {
  cardId: 'text',
  memberCard: { backgroundPicUrl: 'text', baseInfo: { title: 'text', logoUrl: 'text' } },
}

/**
 * Serves both submit and update; whether a row is stored decides which of the two it is.
 */
function storeCard({ db, input }: Call) {
  const { cardId, memberCard } = input.jsonWith<SentCard>(CARD, 'memberCard')
  if (!findMerchant(db)) return refused('请先提交子商户资料')
  if (!findCard(db)) return refused('请先设置会员卡')
  const stored = db.get<WechatCard>('SELECT cardId, status FROM wechatCard')
  // Once a card is stored, the caller must name it. Before that, a sent cardId is ignored and a
  // new one is issued.
  if (stored && stored.cardId !== cardId) return refused('微信会员卡不存在')
  if (!memberCard.baseInfo?.title) return refused('请先完善会员卡信息')
  // Made from the clock at the first submission and kept through all later ones.
  const issuedId = stored?.cardId ?? `pCORVIO${Date.now()}`
  // Clearing the table first keeps it to one row and lets the same cardId be inserted again with
  // the unverified status.
  db.run('DELETE FROM wechatCard')
  db.insert('wechatCard', { cardId: issuedId, status: 'CARD_STATUS_NOT_VERIFY' })
  db.run('UPDATE memberCard SET wxMemberCardId = ?', issuedId)
  return done()
}

function readCards({ db }: Call) {
  // Fetched before the update, so a new card is reported as unverified once and as verified from
  // the second read on.
  const rows = db.all<WechatCard>('SELECT cardId, status FROM wechatCard')
  db.run("UPDATE wechatCard SET status = 'CARD_STATUS_VERIFY_OK'")
  return done({ rows })
}

function switchCard({ db, input }: Call) {
  // Becomes 1 or 0; every value other than 1 switches the card off.
  const status = Number(input.number('status') === 1)
  // Switching on needs a member card with status 1. Switching off has no condition.
  if (status && findCard(db)?.status !== 1) refuse('请先开启会员卡')
  db.run('UPDATE memberCard SET wxMemberCardStatus = ?', status)
  return ok()
}

/** The shop's card in WeChat, whose reviewers are played too. */
export const wechatCardArea: Area = {
  // At most one row each.
  schema: `
    CREATE TABLE wechatMerchant (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      json TEXT NOT NULL,
      status TEXT NOT NULL
    );
    CREATE TABLE wechatCard (cardId TEXT PRIMARY KEY, status TEXT NOT NULL);`,
  endpoints: [
    openEndpoint('/cdn/res/business/brd/memberCard/authorizationLetter.html', () =>
      renderHelpPage({
        title: '授权函',
        introduction: '打印后填写、盖章，再拍照上传。',
        sections: { 授权内容: ['兹授权 Tavrel 以子商户的名义，在微信中发放和管理本店会员卡。'] },
      }),
    ),
    endpoint('/push/zel/card/getapplyprotocol.ac', () => done(CATEGORIES)),
    endpoint(
      '/push/zel/subMerchant/getSubMerchantList.ac',
      'marketingManagementView',
      readMerchant,
    ),
    endpoint('/push/zel/subMerchant/submit.ac', 'marketingManagementEdit', storeMerchant),
    endpoint('/push/zel/subMerchant/update.ac', 'marketingManagementEdit', storeMerchant),
    endpoint('/push/zel/memberCard/getMemberCardList.ac', 'marketingManagementView', readCards),
    endpoint('/push/zel/memberCard/submit.ac', 'marketingManagementEdit', storeCard),
    endpoint('/push/zel/memberCard/subUpdate.ac', 'marketingManagementEdit', storeCard),
    endpoint('/push/wxa/shop/zel/getCompanyMiniAppId.ac', ({ db }) =>
      ok({ commonAppId: 'wxcorvio', depositAppId: releasedVersion(db) ? 'wxshop' : null }),
    ),
    endpoint(
      '/admin/inner/member/card/updateWxMemberCardStatus.ac',
      'marketingManagementEdit',
      switchCard,
    ),
  ],
}
