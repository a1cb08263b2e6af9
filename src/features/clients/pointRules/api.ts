import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import { changingClients } from '../staleMarks'
import type {
  CategoryPointRule,
  ClientPointRule,
  PointCategory,
  PointDiscountTerms,
  PointGoods,
} from '../types'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    pointRules: undefined
  }
}

async function changingRules<Payload>(request: Promise<Envelope<Payload>>) {
  try {
    return accepted(await changingClients(request))
  } finally {
    markStale('pointRules')
  }
}

export async function getPointRule(clientItemId: number): Promise<CategoryPointRule> {
  const path = '/admin/inner/client/item/getPointRule.ac'
  const options = { params: { clientItemId } }
  const reply = await diraServices.post<CategoryPointRule>(path, undefined, options)
  return { pointRule: reply.pointRule ?? undefined, clientItemPoints: reply.clientItemPoints ?? [] }
}

export async function getClientPointRule(clientId: number) {
  const reply = await diraServices.post<
    Envelope<{ clientPointRule?: PointDiscountTerms } | undefined>
  >('/admin/consumerpoint/rate/queryCustomerPointRate.ac', undefined, {
    params: { clientId },
    ignoreError: true,
  })
  return accepted(reply)?.clientPointRule
}

const toPointRule = (sent: Sent<ClientPointRule>) =>
  filled<ClientPointRule>(
    {
      ...{ id: 0, clientItemPointRules: [], consumeAmount: 0, pointIncome: 0 },
      ...{ cashState: 0, point: 0, amount: 0, clientItemPoints: [] },
      ...{ discountState: 0, defaultDiscountState: 0, uniformDiscountState: 0 },
      defaultDiscount: 100,
    },
    sent,
  )

/** Beside them the cloud tells whether the company may use points at all. */
interface KnownPointRules {
  clientPointRules?: ClientPointRule[] | null
}

export async function getPointRules() {
  const path = '/admin/consumerpoint/rule/getPointRules.ac'
  const known = accepted(await diraServices.get<Envelope<KnownPointRules | null>>(path))
  return (known?.clientPointRules ?? []).map(toPointRule)
}

/** A new rule covers no client until it is saved. */
export const addPointRule = (ticket: SaveTicket) =>
  changingRules<ClientPointRule>(
    diraServices.post('/admin/consumerpoint/rule/addPointRule.ac', undefined, { ticket }),
  ).then(toPointRule)

export const saveOrUpdatePointRules = (rule: ClientPointRule, ticket: SaveTicket) =>
  changingRules(
    diraServices.post<Envelope>('/admin/consumerpoint/rule/saveOrUpdatePointRules.ac', [rule], {
      ticket,
    }),
  )

export const deletePointRules = (ruleIds: number[]) =>
  changingRules(
    diraServices.postArrParamEncode<Envelope>('/admin/consumerpoint/rule/deletePointRules.ac', {
      ruleIds,
    }),
  )

const RECALCULATIONS = {
  initCustomerPoint: '/admin/consumerpoint/rate/initCustomerPoint.ac',
  refreshClientItemAndDiscount: '/admin/consumerpoint/rate/refreshClientItemAndDiscount.ac',
}

/** Gives what the back end says of it. */
export async function recalculate(action: keyof typeof RECALCULATIONS) {
  const request = diraServices.post<Envelope>(RECALCULATIONS[action])
  return (await changingClients(request)).content ?? ''
}

type PageReply<Row> = Partial<RowsPage<Row>> | null

const toPage = <Row>(page: PageReply<Row>) => ({ rows: page?.rows ?? [], total: page?.total ?? 0 })

export async function getClientPointCategory(page: number, pointRuleId: number) {
  const path = '/admin/consumerpoint/goods/getClientPointCategory.ac'
  const body = { page, pointRuleId }
  return toPage(accepted(await diraServices.post<Envelope<PageReply<PointCategory>>>(path, body)))
}

export interface PointGoodsQuery {
  pointRuleId: number
  categoryIdsStr: string
  sidx: '' | 'name' | 'tradePrice'
  sord: '' | 'asc' | 'desc'
}

export async function getClientPointGoods(page: number, query: PointGoodsQuery) {
  const path = '/admin/consumerpoint/goods/getClientPointGoods.ac'
  const reply = await diraServices.post<Partial<RowsPage<PointGoods>>>(path, { ...query, page })
  return toPage(unlessRefused(reply))
}

export async function getAllQueryIds(categoryIdsStr: string): Promise<number[]> {
  const reply = await diraServices.post<Envelope<{ id: number }[] | null>>(
    '/admin/inner/goods/getAllQueryIds.ac',
    { operator: 3, page: 1, categoryIdsStr },
  )
  return (accepted(reply) ?? []).map(({ id }) => id)
}

export const updateClientPointGoods = (change: {
  ruleId: number
  applyGoodsIds?: number[]
  unapplyGoodsIds?: number[]
}) => diraServices.post<Envelope>('/admin/consumerpoint/goods/updateClientPointGoods.ac', change)
