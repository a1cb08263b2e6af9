/*
 * Reads a client's side of the ledger from the back end: balances, deposit records, orders by
 * receipt status, open orders and the receipts that settled them. Each reader posts or gets a
 * form, checks the reply for a refusal, and maps the wire rows to types with fallbacks filled in.
 * The query builders are kept apart from the requests, so the same conditions can serve a list and
 * its totals or statements. Correcting a receipt takes the longest path: its orders pass through
 * `toSettledOrder`, which restores what was open before that receipt.
 */
import { type CommonCondition, getRecordReader } from '@/domain/ledger/api'
import type {
  DebtQuery,
  MoneyReference,
  OpenOrdersQuery,
  OrderToSettle,
} from '@/domain/ledger/partyKind'
import type { DebtOverview, DebtRow, OpenOrder, WireRecord } from '@/domain/ledger/types'
import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  givenFields,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { add, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { isStopped } from '@/foundation/core/numbers/flags'
import { type Period, periodQuery } from '@/foundation/widgets'
import { discountShare } from '../rules/receipts'
import type {
  ClientDebtRow,
  ClientSituation,
  OrderReceipt,
  OrderReceiptStatus,
  ReceiptStatusTotals,
} from './types'

/**
 * One keyword goes out under three names, so it can match name, number or `clientNamePy`. The
 * balance limits are compared with undefined rather than tested for truth, so a limit of 0 is
 * still sent.
 */
const debtConditions = (query: DebtQuery) => ({
  clientName: query.keyword,
  cellphone: query.keyword,
  clientNamePy: query.keyword,
  ...(query.balanceFrom !== undefined && { balanceFrom: query.balanceFrom }),
  ...(query.balanceTo !== undefined && { balanceTo: query.balanceTo }),
  clientItem: query.categoryId ?? '',
  showDebtClient: query.onlyOwing,
})

const toDebtRow = (client: Sent<ClientDebtRow>): DebtRow => ({
  id: client.id ?? undefined,
  name: client.clientName ?? '',
  note: client.cellphone ?? undefined,
  isDisabled: isStopped(client),
  balance: client.balance ?? undefined,
})

export async function getClientDebts(page: number, query: DebtQuery) {
  type Reply = { totalBalance: number; objListContainerVO: RowsPage<ClientDebtRow> }
  const path = '/admin/inner/finance/banlance/clientBanlanceListJSON.ac'
  const { totalBalance, objListContainerVO } = unlessRefused(
    await diraServices.postEncode<Reply>(path, { page, ...debtConditions(query) }),
  )
  return { ...pageOf(objListContainerVO, toDebtRow), totalBalance: totalBalance ?? undefined }
}

export async function getClientSituation(query: DebtQuery): Promise<DebtOverview> {
  const path = '/admin/inner/finance/banlance/getClientSituation.ac'
  const situation = accepted(
    await diraServices.postEncode<Envelope<ClientSituation>>(path, debtConditions(query)),
  )
  return {
    debtors: situation?.receivableClientNumber ?? undefined,
    owed: situation?.receivableBalance ?? undefined,
    prepaid: situation?.payableBalance ?? undefined,
  }
}

export async function getDepositRecords(
  page: number,
  query: { oppositeSideId: number; accountId?: number; period?: Period },
) {
  const { oppositeSideId, accountId, period } = query
  // An `accountId` of 0 or undefined adds no field, because spreading either of them into an
  // object adds nothing.
  const form = {
    page,
    oppositeSideId,
    ...(accountId && { accountId }),
    ...givenFields(periodQuery(period)),
  }
  const path = '/admin/inner/finance/banlance/record/clientDepositRecordList.ac'
  // The record reader is fetched alongside the page, as the rows cannot be mapped without it. The
  // refusal check comes after both have arrived.
  const [reply, toRecord] = await Promise.all([
    diraServices.postEncode<RowsPage<WireRecord>>(path, form),
    getRecordReader(),
  ])
  return pageOf(unlessRefused(reply), toRecord)
}

export const ORDER_SORTS = {
  oldestFirst: { text: '时间从早到晚', sidx: 'businessTime', sord: 'asc' },
  newestFirst: { text: '时间从晚到早', sidx: 'businessTime', sord: 'desc' },
  mostOwedFirst: { text: '欠款从多到少', sidx: 'receivableDebt', sord: 'desc' },
}

export interface ReceiptStatusCondition extends CommonCondition {
  debtStatus?: number
  sort: { sidx: string; sord: string }
}

/** What the list of orders by their receipts asks for. */
export function receiptStatusQuery(clientId: number, condition: ReceiptStatusCondition) {
  const { sort, account, businessSn, handler, debtStatus } = condition
  // Without a period both times are still sent, as empty strings. The optional filters below
  // behave differently: an unset one, or a `debtStatus` of 0, leaves its field out of the form
  // altogether.
  const { createTimeBegin: beginTime = '', createTimeEnd: endTime = '' } = periodQuery(
    condition.period,
  )
  return {
    sord: sort.sord,
    clientId,
    sidx: sort.sidx,
    beginTime,
    endTime,
    ...(account && { accountId: account.id }),
    ...(businessSn && { ordersSn: businessSn }),
    ...(handler && { handlerId: handler.val }),
    ...(debtStatus && { debtStatus }),
  }
}

/**
 * Derived from the builder, so a field added there reaches `getReceiptStatuses` without a second
 * declaration.
 */
export type ReceiptStatusQuery = ReturnType<typeof receiptStatusQuery>

export async function getReceiptStatuses(page: number, query: ReceiptStatusQuery) {
  type Orders = RowsPage<OrderReceiptStatus> & { extData: ReceiptStatusTotals }
  const path = '/admin/inner/report/sale/getSaleGroupByReceiptStatusListJson.ac'
  const reply = unlessRefused(await diraServices.postEncode<Orders>(path, { page, ...query }))
  return {
    ...pageOf(reply, (order) => filled<OrderReceiptStatus>({ ordersSn: '' }, order)),
    totals: filled<ReceiptStatusTotals>({}, reply.extData),
  }
}

/**
 * The fallback of 0 for `receiptRemain` gives the arithmetic in `toSettledOrder` a number to work
 * with.
 */
const toOpenOrder = (order: Sent<OpenOrder>) =>
  filled<OpenOrder>({ ordersSn: '', receiptRemain: 0 }, order)

async function postForOpenOrders(form: FormFields) {
  const path = '/admin/inner/sale/getUnReceiptOrders.ac'
  const reply = await diraServices.postEncode<RowsPage<OpenOrder>>(path, form)
  return pageOf(unlessRefused(reply), toOpenOrder)
}

export const getUnReceiptOrders = (page: number, { partyId, ordersSn, period }: OpenOrdersQuery) =>
  postForOpenOrders({
    page,
    receiptWholesaleFlag: 1,
    clientId: partyId,
    ordersSn,
    ...givenFields(periodQuery(period)),
  })

/**
 * The number is compared exactly among the rows that come back, so another order in the reply is
 * not taken by mistake. The result is undefined when none matches.
 */
export async function findOpenOrder({ ordersSn, period }: OrderToSettle) {
  const { rows } = await postForOpenOrders({ ordersSn, ...givenFields(periodQuery(period)) })
  return rows.find((order) => order.ordersSn === ordersSn)
}

/**
 * The order as it is open apart from this receipt. Not every back end counts the receipt's share in the rest: one
 * that is smaller than the share does not, so both are added. At least the share itself can be settled again.
 */
function toSettledOrder(row: Sent<OpenOrder>): OpenOrder {
  const { receiptAmount, ...order } = toOpenOrder(row)
  // An order without a final amount gets Infinity, so the upper limit below cannot rule out the
  // sum.
  const { receiptRemain, finalAmount = Infinity } = order
  // Without an amount of its own the receipt is taken to cover the whole rest; the next check then
  // holds and the rest stays as it is.
  const share = receiptAmount ?? receiptRemain
  // Compares sizes without signs, because the amounts of a return are below 0: -30 is within -100.
  const isWithin = (least: number, most: number) => Math.abs(least) <= Math.abs(most)
  // With a share of 30 and a rest of 100, the rest is taken to include the share already and stays
  // 100.
  if (isWithin(share, receiptRemain)) return { ...order, receiptAmount: share }
  const both = add(receiptRemain, share)
  // A share of 80 and a rest of 20 make 100. With a final amount of 100 that fits, and the rest
  // becomes 100; with a final amount of 90 it does not, and the rest becomes the share, 80. The
  // first half catches opposite signs: 80 and -10 make 70, which is less than the share, so 80 is
  // used again.
  const hasRoom = isWithin(share, both) && isWithin(both, finalAmount)
  return { ...order, receiptRemain: hasRoom ? both : share, receiptAmount: share }
}

export async function getReceiptWithOrders(params: MoneyReference) {
  type Receipt = { clientRecord: WireRecord; receiptWholesales: OpenOrder[] }
  const path = '/admin/inner/receiptwholesale/getReceiptOrdersDetail.ac'
  // Corrected as one without orders, a receipt would lose those that it settles.
  const { object } = unlessRefused(await diraServices.get<Envelope<Receipt>>(path, { params }))
  // Callers get undefined when either the record or the orders are absent, and an empty list
  // counts as absent.
  if (!object?.clientRecord || !object.receiptWholesales?.length) return undefined
  return { record: object.clientRecord, orders: object.receiptWholesales.map(toSettledOrder) }
}

/** What receipts have let off an order. Nobody has paid that. */
export async function getOrderDiscount(ordersSn: string, oppositeSideId: number): Promise<number> {
  const { rows } = await getOrderReceipts(1, ordersSn)
  // Each receipt is asked for separately, since the rows carry its number but not what it let off.
  // The requests run together, and one that rejects makes the whole discount reject.
  const receipts = await Promise.all(
    rows.map(({ receiptSn: businessSn }) => getReceiptWithOrders({ businessSn, oppositeSideId })),
  )
  // A receipt that came back undefined skips `discountShare`, which needs a record and its orders.
  return toNumber(sumBy(receipts, (receipt) => receipt && discountShare(receipt, ordersSn)))
}

export async function getOrderReceipts(page: number, ordersSn: string) {
  const path = '/admin/inner/receiptwholesale/getOrderReceipts.ac'
  const reply = await diraServices.postEncode<RowsPage<OrderReceipt>>(path, { page, ordersSn })
  return pageOf(unlessRefused(reply), (row) => filled<OrderReceipt>({ receiptSn: '' }, row))
}
