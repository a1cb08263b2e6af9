/*
 * Reads and changes point rules and the goods they apply to, and fills the gaps in what the back
 * end sends before others see it. Replies come in two shapes: `accepted` opens an Envelope, while
 * bare pages pass through unlessRefused and pageOf. Changes of rules run through changingRules so
 * that lists of rules and clients learn of them. Rules that arrive from a read or from adding one
 * pass through toPointRule, which drops a rule without an id and gives the others a list of
 * categories.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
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

/**
 * Marks the rules stale even when the request throws, because a failed reply does not prove that
 * nothing was stored. The error still reaches the caller.
 */
async function changingRules<Payload>(request: Promise<Envelope<Payload>>) {
  try {
    return accepted(await changingClients(request))
  } finally {
    markStale('pointRules')
  }
}

/**
 * This reply is the rule itself, with no Envelope around it, so `accepted` is not used.
 */
export async function getPointRule(clientItemId: number) {
  const path = '/admin/inner/client/item/getPointRule.ac'
  const options = { params: { clientItemId } }
  const reply = await diraServices.post<CategoryPointRule>(path, undefined, options)
  return filled<CategoryPointRule>({}, reply)
}

/**
 * Both the payload and the rule in it may be missing; `?.` passes that on to `filled`, with no
 * defaults beside it.
 */
export async function getClientPointRule(clientId: number) {
  const reply = await diraServices.post<Envelope<{ clientPointRule: PointDiscountTerms }>>(
    '/admin/consumerpoint/rate/queryCustomerPointRate.ac',
    undefined,
    { params: { clientId }, ignoreError: true },
  )
  return filled<PointDiscountTerms>({}, accepted(reply)?.clientPointRule)
}

/** A save sends the rule back whole, so what is not known of it stays open. */
const toPointRule = ({ id, ...sent }: Sent<ClientPointRule>) =>
  id == null ? [] : [filled<ClientPointRule>({ id, clientItemPointRules: [] }, sent)]

/** Beside them the cloud tells whether the company may use points at all. */
interface KnownPointRules {
  /**
   * The one part of the reply that is used here.
   */
  clientPointRuleInfos: ClientPointRule[]
}

export async function getPointRules() {
  const path = '/admin/consumerpoint/rule/getPointRules.ac'
  const known = accepted(await diraServices.get<Envelope<KnownPointRules>>(path))
  // A missing list counts as no rules. toPointRule answers an array of none or one, which flatMap
  // joins: of three rows with one lacking its id, two remain.
  return (known?.clientPointRuleInfos ?? []).flatMap(toPointRule)
}

/** A new rule covers no client until it is saved. */
export async function addPointRule(ticket: SaveTicket): Promise<ClientPointRule | undefined> {
  const path = '/admin/consumerpoint/rule/addPointRule.ac'
  const request = diraServices.post<Envelope<ClientPointRule>>(path, undefined, { ticket })
  // An empty payload becomes {}, which has no id, so toPointRule gives [] and its first element is
  // undefined. A caller must expect to get no rule even though the request went through.
  return toPointRule((await changingRules(request)) ?? {})[0]
}

/**
 * Sends the rule whole, in a list of one. Load the stored rule first and merge with it, as the
 * edit screen does, or a colleague's change is overwritten.
 */
export const saveOrUpdatePointRules = (rule: ClientPointRule, ticket: SaveTicket) =>
  changingRules(
    diraServices.post<Envelope>('/admin/consumerpoint/rule/saveOrUpdatePointRules.ac', [rule], {
      ticket,
    }),
  )

/**
 * Takes ids, several at once; the array goes out in the encoding of postArrParamEncode.
 */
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
  // Recalculating touches clients, so changingClients wraps it, but the rules stay as they are and
  // get no stale mark.
  const request = diraServices.post<Envelope>(RECALCULATIONS[action])
  return (await changingClients(request)).content ?? ''
}

export async function getClientPointCategory(page: number, pointRuleId: number) {
  const path = '/admin/consumerpoint/goods/getClientPointCategory.ac'
  const body = { page, pointRuleId }
  const reply = await diraServices.post<RowsPage<PointCategory>>(path, body)
  // A row without a name gets an empty one, so text code need not test for it.
  return pageOf(unlessRefused(reply), (row) => filled<PointCategory>({ name: '' }, row))
}

/**
 * Empty strings for `sidx` and `sord` name no column and no direction.
 */
export interface PointGoodsQuery {
  pointRuleId: number
  categoryIdsStr: string
  sidx: '' | 'name' | 'tradePrice'
  sord: '' | 'asc' | 'desc'
}

export async function getClientPointGoods(page: number, query: PointGoodsQuery) {
  const path = '/admin/consumerpoint/goods/getClientPointGoods.ac'
  // `page` comes last so that nothing in the query can replace it.
  const reply = await diraServices.post<RowsPage<PointGoods>>(path, { ...query, page })
  return pageOf(unlessRefused(reply), (row) => filled<PointGoods>({ name: '' }, row))
}

export async function getAllQueryIds(categoryIdsStr: string): Promise<number[]> {
  const reply = await diraServices.post<Envelope<{ id: number }[]>>(
    '/admin/inner/goods/getAllQueryIds.ac',
    { operator: 3, page: 1, categoryIdsStr },
  )
  // Skips rows without an id: 4, null, 9 gives [4, 9]. A missing payload gives an empty list.
  return (accepted(reply) ?? []).flatMap(({ id }) => id ?? [])
}

/**
 * Both lists are optional, so a change can add goods, take some out, or do both in one request.
 * The Envelope is handed on unopened.
 */
export const updateClientPointGoods = (change: {
  ruleId: number
  applyGoodsIds?: number[]
  unapplyGoodsIds?: number[]
}) => diraServices.post<Envelope>('/admin/consumerpoint/goods/updateClientPointGoods.ac', change)
