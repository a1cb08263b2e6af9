import { AppContext } from '@/foundation/core/appContext'
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { localStore } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { markStale } from '@/foundation/platform'
import type { Condition, Crowd, CrowdMember, CrowdRow, MemberQuery } from './types'
import type { PointRate } from '../rules/batchMembers'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A client crowd was saved, reset or deleted. */
    crowds: undefined
  }
}

const pathTo = (action: string) => `/admin/inner/client/clientMarketingCenter/${action}.ac`

const post = async <Payload>(action: string, body?: object, ticket?: SaveTicket) =>
  accepted(await diraServices.post<Envelope<Payload>>(pathTo(action), body, { ticket }))

const BLANK_CROWD = { id: 0, name: '', remark: '', type: '' as const, defaultCrowdRules: 0 }

const BLANK_MEMBER: CrowdMember = {
  ...{
    id: 0,
    clientId: 0,
    clientName: '',
    clientItem: null,
    headImg: '',
    cellphone: '',
    phone: '',
  },
  ...{ birthday: 0, lastBusinessTime: 0, lastVisitTime: 0, lastReadTime: 0 },
}

export async function getCrowds(): Promise<CrowdRow[]> {
  const rows = await post<Sent<CrowdRow>[] | null>('getClientCrowdRulesList')
  return (rows ?? []).map((row) => filled<CrowdRow>({ ...BLANK_CROWD, clientCount: 0 }, row))
}

type SentCrowd = Sent<Omit<Crowd, 'rules'>> & { rules?: unknown }

/** A list when read, but the same list as a JSON text after a reset. */
function toConditions(rules: unknown): Condition[] {
  if (typeof rules !== 'string') return Array.isArray(rules) ? (rules as Condition[]) : []
  try {
    return toConditions(JSON.parse(rules))
  } catch {
    return []
  }
}

const toCrowd = ({ rules, ...crowd }: SentCrowd): Crowd => ({
  ...filled<Omit<Crowd, 'rules'>>(BLANK_CROWD, crowd),
  rules: toConditions(rules).map(({ field, values }) => ({ field, values: values ?? [] })),
})

export const getCrowd = async (id: number) =>
  toCrowd(await post<SentCrowd>('getClientCrowdRulesById', { id }))

export interface CrowdDraft extends Pick<Crowd, 'name' | 'remark' | 'rules'> {
  /** Empty for a new crowd. */
  id: number | ''
}

/** Home's panel keeps its figures until it finds this. */
function markCrowdsChanged() {
  localStore.set('updateClientCrowdRules', 'success')
  markStale('crowds')
}

export async function saveCrowd(draft: CrowdDraft, ticket: SaveTicket) {
  const saved = await post<Pick<Crowd, 'id' | 'name'>>(
    'saveOrUpdateClientCrowdRules',
    draft,
    ticket,
  )
  markCrowdsChanged()
  return saved
}

export async function resetCrowd(id: number, ticket: SaveTicket): Promise<Crowd> {
  const crowd = toCrowd(await post<SentCrowd>('resetDefaultClientCrowdRules', { id }, ticket))
  markCrowdsChanged()
  return crowd
}

export async function deleteCrowd(id: number, ticket: SaveTicket): Promise<void> {
  await post('deleteClientCrowdRules', { id }, ticket)
  markCrowdsChanged()
}

export async function getCrowdFigures(id: number) {
  type Figures = { clientCount: number; consumption30DaysClientCount: number }
  const sent = await post<Sent<Figures> | null>('getClientCrowdRulesSummer', { id })
  return filled<Figures>({ clientCount: 0, consumption30DaysClientCount: 0 }, sent)
}

export async function getMembers(
  query: MemberQuery,
  page: number,
  pageSize: number,
  failure = '获取数据失败',
) {
  type Page = Partial<RowsPage<Sent<CrowdMember>>> & { records?: number }
  const reply = await diraServices.post<Envelope<Page | null>>(
    pathTo('getClientCrowdRulesClientList'),
    { ...query, page, pageSize },
  )
  const sent = accepted(reply, failure)
  return {
    rows: (sent?.rows ?? []).map((row) => filled(BLANK_MEMBER, row)),
    total: sent?.total ?? 0,
    /** How many members match, on all pages. */
    records: sent?.records ?? 0,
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
  const text = new TextDecoder().decode(bytes)
  if (text.startsWith(ZIP)) return bytes
  throw new RequestError('refused', { body: parseJson(text), message: '导出表格失败！' })
}

export const addCrowdRead = (crowdRulesId: number, clientId: number, lastReadTime: number) =>
  post('addClientCrowdRulesRead', {
    ...{ crowdRulesId, clientId, lastReadTime },
    cid: AppContext.mainUserConfig?.cid,
  })

/** What a client's points are worth. */
export async function getPointRate(clientId: number): Promise<PointRate> {
  const reply = await diraServices.post<Envelope<Sent<PointRate> | null>>(
    '/admin/inner/finance/banlance/getClientPointRateConfig.ac',
    undefined,
    { params: { clientId } },
  )
  const blank = { clientName: '', clientScore: 0, offsetPoints: 0, offsetAmount: 0 }
  return filled<PointRate>(blank, accepted(reply))
}
