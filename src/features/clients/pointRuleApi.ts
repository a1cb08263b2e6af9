/*
 * Talks to the back end about point rules: the rules themselves, the rate of one client, and the
 * goods and categories a rule applies to. Changes of rules run through changingRules, which
 * unwraps the reply and marks `pointRules` stale, on top of what changingClients does for clients.
 * Reads go straight to diraServices, and some replies come in an Envelope that `accepted` has to
 * open while others are the payload itself.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { markStale } from '@/foundation/platform'
import { changingClients } from './staleMarks'
import type {
  CategoryPointRule,
  ClientPointRule,
  PointCategory,
  PointDiscountTerms,
  PointGoods,
} from './types'

/**
 * Adds `pointRules` to the marks that markStale knows, by declaration merging. It carries no value
 * with it.
 */
declare module '@/foundation/platform/events' {
  interface StaleMarks {
    pointRules: undefined
  }
}

/**
 * The request is already under way when it arrives here. The mark is set in `finally`, since a
 * request that fails, for instance by a lost connection, may still have changed the rules in the
 * back end.
 */
async function changingRules<Payload>(request: Promise<Envelope<Payload>>) {
  try {
    return accepted(await changingClients(request))
  } finally {
    markStale('pointRules')
  }
}

export const getPointRule = (clientItemId: number) =>
  diraServices.post<CategoryPointRule>('/admin/inner/client/item/getPointRule.ac', undefined, {
    params: { clientItemId },
  })

/**
 * Undefined when the reply holds no rule for the client. `ignoreError` is set for this request
 * alone among those here.
 */
export async function getClientPointRule(clientId: number) {
  const reply = await diraServices.post<
    Envelope<{ clientPointRule?: PointDiscountTerms } | undefined>
  >('/admin/consumerpoint/rate/queryCustomerPointRate.ac', undefined, {
    params: { clientId },
    ignoreError: true,
  })
  return accepted(reply)?.clientPointRule
}

export const getPointRules = async () =>
  accepted(
    await diraServices.post<Envelope<ClientPointRule[]>>(
      '/admin/consumerpoint/rule/getPointRules.ac',
    ),
  )

/** A new rule covers no client until it is saved. */
export const addPointRule = (ticket: SaveTicket) =>
  changingRules<ClientPointRule>(
    diraServices.post('/admin/consumerpoint/rule/addPointRule.ac', undefined, { ticket }),
  )

/**
 * The path takes a list, so the one rule is wrapped in an array.
 */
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
  // Goes through changingClients but not changingRules, so `pointRules` is not marked. A reply
  // without content gives an empty string.
  const request = diraServices.post<Envelope>(RECALCULATIONS[action])
  return (await changingClients(request)).content ?? ''
}

export async function getClientPointCategory(page: number, pointRuleId: number) {
  const path = '/admin/consumerpoint/goods/getClientPointCategory.ac'
  return accepted(
    await diraServices.post<Envelope<RowsPage<PointCategory>>>(path, { page, pointRuleId }),
  )
}

/**
 * `sidx` names the column to sort by and `sord` the direction; both may be empty.
 */
export interface PointGoodsQuery {
  pointRuleId: number
  categoryIdsStr: string
  sidx: '' | 'name' | 'tradePrice'
  sord: '' | 'asc' | 'desc'
}

/**
 * `page` stands after the spread, so it wins over a page that the query object might carry at run
 * time.
 */
export const getClientPointGoods = (page: number, query: PointGoodsQuery) =>
  diraServices.post<RowsPage<PointGoods>>('/admin/consumerpoint/goods/getClientPointGoods.ac', {
    ...query,
    page,
  })

/**
 * Answers bare ids, where the reply has one object for each.
 */
export async function getAllQueryIds(categoryIdsStr: string): Promise<number[]> {
  const reply = await diraServices.post<Envelope<{ id: number }[]>>(
    '/admin/inner/goods/getAllQueryIds.ac',
    { operator: 3, page: 1, categoryIdsStr },
  )
  return accepted(reply).map(({ id }) => id)
}

export const updateClientPointGoods = (change: {
  ruleId: number
  applyGoodsIds?: number[]
  unapplyGoodsIds?: number[]
}) => diraServices.post<Envelope>('/admin/consumerpoint/goods/updateClientPointGoods.ac', change)
