/*
 * Reads and changes the settings, commission rules, orders and payouts of resellers through the
 * back end. Changes of rules go through `saveRule`, which answers a conflict with a reload and an
 * error of its own. Paged lists are checked for a refusal before `pageOf` unpacks them, and
 * orders, settings and distributors are filled up with blanks where the reply has gaps. Payouts go
 * through `paying`, which marks the lists that depend on them as stale whatever the outcome.
 */
import type { Flag } from '@/domain/lines/rules/types'
import {
  accepted,
  diraServices,
  type Envelope,
  hasStatusCode,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDayBegin, getDayEnd } from '@/foundation/core/time/dates'
import { markStale } from '@/foundation/platform'
import type { Period } from '@/foundation/widgets'
import type {
  DistributionLine,
  DistributionOrder,
  DistributorRow,
  GoodsQuery,
  JxDistributionGood,
  JxDistributionMember,
  JxDistributionMemberItem,
  MemberRuleQuery,
  ResellerSettings,
} from './types'

const pathTo = (action: string) => `/admin/inner/distribution/${action}.ac`

const CHANGED_MEANWHILE = '您保存过程中数据对象已经被您公司下的其他账号修改，已为您重新加载数据'

/** Saves a rule. When another account was faster, `reload` shows what it has made of it. */
async function saveRule<Payload>(
  action: string,
  body: object,
  reload: () => unknown,
  ticket?: SaveTicket,
) {
  try {
    const options = { ticket, ignoreError: true }
    const reply = await diraServices.post<Envelope<Payload>>(pathTo(action), body, options)
    // Only a reply that says no is a refusal: one without a status has saved.
    return unlessRefused(reply)
  } catch (error) {
    // Only the conflict status is translated; every other error reaches the caller unchanged.
    if (!hasStatusCode(error, StatusCode.changedMeanwhile)) throw error
    // Not awaited, so the caller learns of the refusal while the reload is still running. The
    // error is needed as well, or the caller would take the rule for saved.
    void reload()
    throw new RequestError('refused', { message: CHANGED_MEANWHILE })
  }
}

const BLANK_SETTINGS: ResellerSettings = { oneLevelInterestRates: '', twoLevelInterestRates: '' }

/** What the reply lacks stays as it is `known`. */
function toSettings(sent?: Sent<ResellerSettings> | null, known = BLANK_SETTINGS) {
  // Turned into text only after filling, so a rate sent as the number 5 comes out as '5', and one
  // that is missing on a first read stays ''.
  const settings = filled(known, sent)
  return {
    ...settings,
    oneLevelInterestRates: String(settings.oneLevelInterestRates),
    twoLevelInterestRates: String(settings.twoLevelInterestRates),
  }
}

export const getDistributionInfo = async () =>
  toSettings(
    accepted(
      await diraServices.post<Envelope<ResellerSettings>>(pathTo('getDistributionInfo'), {}),
    ),
  )

/**
 * The settings just sent serve as the known values, so a field that the reply leaves out keeps
 * what the user entered instead of going blank.
 */
export const updateDistributionInfo = async (
  settings: ResellerSettings,
  reload: () => unknown,
  ticket: SaveTicket,
) =>
  toSettings(
    (await saveRule<ResellerSettings>('updateDistributionInfo', settings, reload, ticket)).object,
    settings,
  )

async function rulePage<Row>(action: string, body: object, pageNo: number, pageSize?: number) {
  const params = { pageSize, pageNo }
  // The list or the run says what failed.
  const options = { params, ignoreError: true }
  const reply = await diraServices.post<RowsPage<Row>>(pathTo(action), body, options)
  return pageOf(unlessRefused(reply))
}

/** Without a size, a page is as long as the back end likes. */
export const getGoodsRules = (query: Partial<GoodsQuery>, pageNo: number, pageSize?: number) =>
  rulePage<JxDistributionGood>('getDistributionGoods', query, pageNo, pageSize)

export const getMemberRules = (query: MemberRuleQuery, pageNo: number, pageSize?: number) =>
  rulePage<JxDistributionMember>('getDistributionMember', { ...query, pageNo }, pageNo, pageSize)

/**
 * A reply without a list counts as no categories, so callers can loop over the result without a
 * check.
 */
export async function getCategoryRules(): Promise<JxDistributionMemberItem[]> {
  const path = pathTo('getDistributionMemberItem')
  return accepted(await diraServices.post<Envelope<JxDistributionMemberItem[]>>(path)) ?? []
}

/** What a switch answers: the first row carries the new version. */
export const switchGoods = (row: JxDistributionGood, reload: () => unknown) =>
  saveRule<JxDistributionGood[]>(
    'updateDistributionGoods',
    { lstJxDistributionGood: [row] },
    reload,
  )

/**
 * The back end takes a list here too, so the single row is wrapped, and the answer is a list as
 * well.
 */
export const switchMember = (row: JxDistributionMember, reload: () => unknown) =>
  saveRule<JxDistributionMember[]>(
    'updateDistributionMember',
    { lstJxDistributionMember: [row] },
    reload,
  )

export const switchCategories = (rows: JxDistributionMemberItem[], reload: () => unknown) =>
  saveRule<JxDistributionMemberItem[]>(
    'updateDistributionMemberItem',
    { lstJxDistributionMemberItem: rows },
    reload,
  )

/** Saves goods with their commissions, and gives them as they are stored. */
export async function updateDistributionGoodsBatch(
  lstJxDistributionGood: JxDistributionGood[],
  reload: () => unknown,
) {
  const reply = await saveRule<{ rows: JxDistributionGood[] }>(
    'updateDistributionGoodsBatch',
    { lstJxDistributionGood },
    reload,
  )
  // An empty list means that the reply carried no rows. A refusal does not end here, as `saveRule`
  // throws.
  return reply.object?.rows ?? []
}

/** One page of switching all goods of a search. */
export const switchGoodsPage = (
  { blandId, categoryIdsStr }: GoodsQuery,
  enable: Flag,
  lstJxDistributionGood: JxDistributionGood[],
  reload: () => unknown,
) =>
  saveRule(
    'updateDistributionGoodsBatch',
    { blandId, categoryIdsStr, enable, lstJxDistributionGood },
    reload,
  )

/**
 * The whole query goes into the body here, whereas `switchGoodsPage` passes on only two fields of
 * its own.
 */
export const switchMemberPage = (
  query: MemberRuleQuery,
  enable: Flag,
  lstJxDistributionMember: JxDistributionMember[],
  reload: () => unknown,
) =>
  saveRule('updateDistributionMemberBatch', { ...query, enable, lstJxDistributionMember }, reload)

export interface OrderQuery {
  period: Period
  orderSn: string
  goodsSearchKey: string
  clientSearchKey: string
  distributionClientSearchKey: string
  orderStatus: string
  salerId: number | ''
  clientId?: number
  transferRoleType?: string
}

const SECOND = 1000

/**
 * The period is taken out of the query and sent as two times. From 1 to 3 May, the begin is 1 May
 * 00:00:01, one second after midnight; an end of 3 May 23:59:59.999 is sent as 23:59:59.000.
 */
export async function getOrderList({ period, ...query }: OrderQuery, pageNo: number) {
  const body = {
    ...query,
    beginTime: new Date(getDayBegin(period.begin).getTime() + SECOND),
    endTime: new Date(getDayEnd(period.end).setMilliseconds(0)),
  }
  const params = { pageSize: 18, pageNo }
  const path = pathTo('getDistributionOrdersInfo')
  const reply = await diraServices.post<RowsPage<DistributionOrder>>(path, body, { params })
  return pageOf(unlessRefused(reply), toOrder)
}

/**
 * Fills only the order number and the names; amounts and other fields may still be missing from an
 * order.
 */
const toOrder = (sent: Sent<DistributionOrder>) =>
  filled<DistributionOrder>(
    { ordersSn: '', clientName: '', oneLevelClientName: '', twoLevelClientName: '' },
    sent,
  )

export async function getOrderDetail(orderSn: string) {
  type Detail = { order: DistributionOrder; orderDt: DistributionLine[] }
  const path = pathTo('getDistributionOrderAllInfoBySn')
  const reply = await diraServices.post<Envelope<Detail>>(path, {}, { params: { orderSn } })
  const sent = accepted(reply)
  const blank = { goodsSn: '', goodsName: '', quantity: 0, trueAlreadyPaid: 0 }
  // Without an order in the reply, `order` is undefined and not a blank one, so the caller can
  // tell the difference. The lines are then an empty list unless the reply has some.
  return {
    order: sent?.order ? toOrder(sent.order) : undefined,
    orderDt: (sent?.orderDt ?? []).map((line) => filled<DistributionLine>(blank, line)),
  }
}

export interface Payout {
  orderId: number
  oneLevelMemberId?: number | null
  twoLevelMemberId?: number | null
  accountId: number
  payType: number
  outAmount: number
  createTime: Date
  remark: string
}

/** Also when its answer is lost, the lists read the commissions and the accounts anew. */
async function paying<Reply>(request: Promise<Reply>) {
  try {
    // The `await` is needed: with a plain return, the marks below would be set before the payment
    // has ended, and lists that read again at once could still get the old amounts.
    return await request
  } finally {
    markStale('commissions')
    markStale('balances')
  }
}

export async function transferAccount(payout: Payout, ticket: SaveTicket): Promise<void> {
  // The order and the two members go into the URL, and the rest, such as account, amount and time,
  // into the body.
  const { orderId, oneLevelMemberId, twoLevelMemberId, ...body } = payout
  const params = { orderId, oneLevelMemberId, twoLevelMemberId }
  const path = pathTo('mobile/transferAccount')
  // The reply is judged after `paying` has set its marks, so a refused payout also makes the lists
  // read again.
  accepted(await paying(diraServices.post<Envelope>(path, body, { params, ticket })))
}

/** Pays a distributor whatever is due. The back end knows how much that is. */
export async function bashTransferAccount(
  memberId: number,
  body: { accountId: number; businessItem: number; createTime: Date; remark: string },
  ticket: SaveTicket,
): Promise<void> {
  // The body has no amount, and the member is named in the URL only.
  const options = { params: { memberId }, ticket }
  const path = pathTo('bashTransferAccount')
  unlessRefused(await paying(diraServices.post<Envelope>(path, body, options)))
}

export async function getDistributors(query: { sidx: string; sord: string }, pageNo: number) {
  const reply = await diraServices.postEncode<RowsPage<DistributorRow>>(
    pathTo('getStatisticsByDistributor'),
    { ...query, pageNo },
  )
  return pageOf(unlessRefused(reply), (row) => filled<DistributorRow>({ clientName: '' }, row))
}

/** What a distributor is to get now. Only the list tells. */
export async function getUntransferredAmount(memberId: number): Promise<number | undefined> {
  // Reads all pages before it searches, so the cost grows with the number of distributors.
  // Undefined means that the member is not in the list or has no amount there, which is not the
  // same as 0.
  const rows = await allPages((page) => getDistributors({ sidx: '', sord: '' }, page))
  return rows.find((row) => row.memberId === memberId)?.untransferredAmount
}

/** Whether the official account tells resellers of their commissions. */
export async function isResellerNoticeOn(): Promise<boolean> {
  const reply = await diraServices.fullPathHttpPost<Envelope<{ openPushEvent: boolean }>>(
    `${ServerConfig.cloudServer}/push/wechat/zel/componentPushEventConfig/config/getDistributionPushEvent.ac`,
    undefined,
    { ignoreError: true },
  )
  // A reply without the object or the flag counts as off.
  return !!reply.object?.openPushEvent
}
