/*
 * Holds the requests for client crowds, their members and a client's points. Most go through post,
 * which builds the path and unwraps the envelope, while those that need a failure text, raw bytes
 * or another path call the service directly. Incomplete replies are filled up with blank values,
 * so callers can rely on the shape. Saving, resetting and deleting announce the change only after
 * the request has succeeded.
 */
import { AppContext } from '@/foundation/core/appContext'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { parseJson } from '@/foundation/core/text/texts'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import { markStale } from '@/foundation/platform'
import { updateClientCrowdRules } from '@/foundation/services/rememberedStates'
import type { Condition, Crowd, CrowdMember, CrowdRow, MemberQuery } from './types'
import type { PointRate } from '../rules/batchMembers'

const pathTo = (action: string) => `/admin/inner/client/clientMarketingCenter/${action}.ac`

/**
 * Saving, resetting and deleting pass a ticket along; the other requests go without one.
 */
const post = async <Payload>(action: string, body?: object, ticket?: SaveTicket) =>
  accepted(await diraServices.post<Envelope<Payload>>(pathTo(action), body, { ticket }))

const BLANK_CROWD = { name: '', remark: '', type: '' as const }
const BLANK_MEMBER: CrowdMember = { clientName: '', headImg: '', cellphone: '', phone: '' }

export async function getCrowds(): Promise<CrowdRow[]> {
  const rows = await post<CrowdRow[]>('getClientCrowdRulesList')
  return (rows ?? []).map((row) => filled<CrowdRow>(BLANK_CROWD, row))
}

type SentCrowd = Omit<Crowd, 'rules'> & { rules: unknown }

/** A list when read, but the same list as a JSON text after a reset. */
function toConditions(rules: unknown): Condition[] {
  // A text is parsed and passed through again, so '[{"field":"a"}]' ends up as a list with one
  // condition. Text that is not JSON, and anything that is neither text nor a list, gives an empty
  // list.
  if (typeof rules !== 'string') return Array.isArray(rules) ? (rules as Condition[]) : []
  try {
    return toConditions(JSON.parse(rules))
  } catch {
    return []
  }
}

function toCrowd(id: number, { rules, ...crowd }: Sent<SentCrowd> = {}) {
  // Missing rules stay undefined and are thus told apart from rules that are present but empty or
  // unreadable, which become an empty list.
  const conditions = rules == null ? undefined : toConditions(rules)
  // Only the field and its values are taken over from each condition, and missing values become an
  // empty list, so code that walks through them needs no check.
  return filled<Crowd>(
    { ...BLANK_CROWD, id, rules: undefined },
    { ...crowd, rules: conditions?.map(({ field, values }) => ({ field, values: values ?? [] })) },
  )
}

/**
 * A null reply is turned into undefined because only undefined triggers the default parameter of
 * toCrowd. The result is then a blank crowd with the id that was asked for.
 */
export const getCrowd = async (id: number) =>
  toCrowd(id, (await post<SentCrowd>('getClientCrowdRulesById', { id })) ?? undefined)

export interface CrowdDraft extends Pick<Crowd, 'name' | 'remark' | 'rules'> {
  /** Empty for a new crowd. */
  id: number | ''
}

/**
 * Tells of a change in two ways: through a remembered state, and through the stale mark on which
 * the crowd's detail screen reloads. Call it only after the request has gone through, or the
 * screens would reload the old data.
 */
function markCrowdsChanged() {
  updateClientCrowdRules.value = 'success'
  markStale('crowds')
}

/** The crowd as it is called now. Without an id it can only be found in the list. */
export async function saveCrowd(draft: CrowdDraft, ticket: SaveTicket) {
  const saved = await post<Pick<Crowd, 'id' | 'name'>>(
    'saveOrUpdateClientCrowdRules',
    draft,
    ticket,
  )
  markCrowdsChanged()
  // The reply wins over the draft. The empty id of a new crowd is turned into undefined, so the
  // caller sees that the id is unknown and does not take '' for one.
  return { id: saved?.id ?? (draft.id || undefined), name: saved?.name ?? draft.name }
}

export async function resetCrowd(id: number, ticket: SaveTicket): Promise<Crowd> {
  const crowd = await post<SentCrowd>('resetDefaultClientCrowdRules', { id }, ticket)
  markCrowdsChanged()
  return toCrowd(id, crowd ?? undefined)
}

export async function deleteCrowd(id: number, ticket: SaveTicket): Promise<void> {
  await post('deleteClientCrowdRules', { id }, ticket)
  markCrowdsChanged()
}

export async function getCrowdFigures(id: number) {
  type Figures = { clientCount: number; consumption30DaysClientCount: number }
  const sent = await post<Figures>('getClientCrowdRulesSummer', { id })
  return filled<Figures>({ clientCount: 0, consumption30DaysClientCount: 0 }, sent)
}

export async function getMembers(
  query: MemberQuery,
  page: number,
  pageSize: number,
  failure = '获取数据失败',
) {
  type Page = RowsPage<CrowdMember> & { records: number }
  const path = pathTo('getClientCrowdRulesClientList')
  const body = { ...query, page, pageSize }
  const sent = accepted(await diraServices.post<Envelope<Page>>(path, body), failure)
  // The two phone numbers come after the filled row so that they replace its raw values. A missing
  // number becomes an empty text before it is converted.
  return {
    ...pageOf(sent, (row) => ({
      ...filled(BLANK_MEMBER, row),
      cellphone: phoneNumber(row.cellphone ?? ''),
      phone: phoneNumber(row.phone ?? ''),
    })),
    /** How many members match, on all pages. */
    records: sent?.records ?? undefined,
  }
}

/** With which every workbook begins. */
const ZIP = 'PK'

/** A piece of the member list as a workbook. A refusal comes as an envelope in its place. */
export async function exportPiece(query: MemberQuery, page: number, pageSize: number) {
  const bytes = await diraServices.post<ArrayBuffer>(
    pathTo('exportClientList'),
    { ...query, page, pageSize },
    { responseType: 'arraybuffer' },
  )
  // The reply is bytes in either case, so its first characters decide what it is. Decoding a
  // workbook as text does not throw, since the decoder replaces invalid sequences by default.
  // Anything that does not start like a workbook is parsed and travels as the body of the error.
  const text = new TextDecoder().decode(bytes)
  if (text.startsWith(ZIP)) return bytes
  throw new RequestError('refused', { body: parseJson(text), message: '导出表格失败！' })
}

export const addCrowdRead = (crowdRulesId: number, clientId: number, lastReadTime: number) =>
  post('addClientCrowdRulesRead', {
    crowdRulesId,
    clientId,
    lastReadTime,
    cid: AppContext.mainUserConfig?.cid,
  })

/** What a client's points are worth. */
export async function getPointRate(clientId: number): Promise<PointRate> {
  // The client's id goes into the query string, and the request has no body.
  const reply = await diraServices.post<Envelope<PointRate>>(
    '/admin/inner/finance/banlance/getClientPointRateConfig.ac',
    undefined,
    { params: { clientId } },
  )
  const blank = { clientName: '', clientScore: 0, offsetPoints: 0, offsetAmount: 0 }
  return filled<PointRate>(blank, accepted(reply))
}
