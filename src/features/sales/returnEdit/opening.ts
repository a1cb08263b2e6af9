import type { Backup } from '@/domain/documents/editor/backup'
import { kindOfNumber } from '@/domain/documents/kinds'
import { getTradeOfDocument } from '@/domain/documents/online/tradeApi'
import { isGivenBack } from '@/domain/documents/rules/onlinePays'
import { totalPaid } from '@/domain/documents/rules/payments'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { restToPay } from '@/domain/documents/rules/totals'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import { lastReturnChoices } from '../lastOrder'
import { returnLinePolicy } from '../linePolicy'
import { SALE, SALE_RETURN } from '../orderKinds'
import { getOrder } from '../api'
import { type SettledSale, settledSaleOf } from '../rules/refund'
import { findOpenOrder, getOrderDiscount } from '@/features/clients/ledger/api'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { unlessFailed } from '@/foundation/core/http'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { toastShow } from '@/foundation/platform'
import { openClientBackup, openClientOrder, type OpeningPlan } from '../editing/orderOpening'
import { getStoreOutForReturn } from './api'
import type { ReturnEditParams } from '../additions'
import { linesOfReturnCopy } from '../rules/orderLines'
import type { SaleBackup, SaleOpening } from '../saleEdit/types'
import { getStartLists } from '../editing/startApi'
import { shopOrdersOf } from '../shopOrderLink'
import type { OrderDetail, OrderGood } from '../types'

export interface ReturnOpening extends SaleOpening {
  /** The client has her money back already. */
  isRefunded?: boolean
  /** The money of the sale whose goods come back, where it is known. */
  settled?: SettledSale
  header: SaleOpening['header'] & {
    /** The sale that it was copied from. */
    sourceSn?: string
    /** Missing while the payments go the way of what is due. */
    payOrCharge?: 0 | 1
  }
}

const UNCHECKED = '没有查到原单的全部收款情况，请核对退款金额'

const RETURN_OPENING: OpeningPlan = {
  kind: SALE_RETURN,
  policy: returnLinePolicy,
  lastChoices: lastReturnChoices,
  getLists: getStartLists,
}

/** A store-out's lines come without their ids, so each takes as many of its goods' numbers as it has pieces. */
async function getStoredOutSerialNos(outOrderSn: string, lines: readonly OrderGood[]) {
  let left = await getOrderSerialNos(outOrderSn, SERIAL_FROM_TYPE.WHOLESALE_OUT)
  return lines.flatMap(({ id, goodsSn, quantity }) => {
    const own = left.filter((row) => row.goodsSn === goodsSn).slice(0, quantity)
    left = left.filter((row) => !own.includes(row))
    return own.map((row) => ({ ...row, ordersDtId: id }))
  })
}

async function getCopy({ copyOrder, formPage }: ReturnEditParams, outOrderSn?: string) {
  const { order = {}, goodsGroup = [] } = copyOrder ?? {}
  const isReturn = kindOfNumber(order.ordersSn ?? '') === SALE_RETURN
  const sourceSn = isReturn ? undefined : order.ordersSn
  function getSerialNos() {
    if (!goodsGroup.some((good) => good.serialnoEnable)) return []
    if (outOrderSn) return getStoredOutSerialNos(outOrderSn, goodsGroup)
    const isOfSale = sourceSn && formPage === 'saleDetail'
    return isOfSale ? getOrderSerialNos(sourceSn, SERIAL_FROM_TYPE.FROMSALEORDER) : []
  }
  const serialNos = await getSerialNos()
  const lines = linesOfReturnCopy(goodsGroup, returnLinePolicy(), { isReturn, serialNos })
  return { lines, sourceSn }
}

/** What of a sale's money has gone back online, or is on its way. A shop order has a trade of its own. */
export async function getRefunded({ order, salePayTrade }: OrderDetail): Promise<number> {
  const shopTrades = shopOrdersOf(order).map(getTradeOfDocument)
  const trades = [salePayTrade, ...(await Promise.all(shopTrades))].filter((trade) => !!trade)
  const givenBack = uniqueArray(trades.filter(isGivenBack), 'tradeSn')
  return toNumber(sumBy(givenBack, ({ amount }) => amount))
}

/** What there is no answer to counts as paid for, and the user is told to check it. */
async function getSettledSale(
  ordersSn: string | undefined,
  isRefunded?: boolean,
): Promise<SettledSale | undefined> {
  if (!ordersSn) return undefined
  const sale = await unlessFailed(getOrder(ordersSn, SALE.itemType, { isOnlyShown: true }))
  if (!sale) return void toastShow(UNCHECKED)
  const { order, saleCombinedPays } = sale
  const total = getTotalAmount(order)
  const leftOpen = restToPay(total, totalPaid(saleCombinedPays))
  const [open, discount, refunded] = await Promise.all([
    leftOpen && unlessFailed(findOpenOrder({ ordersSn }).then((row) => row?.receiptRemain ?? 0)),
    leftOpen && unlessFailed(getOrderDiscount(ordersSn, order.clientId)),
    // Who comes from a shop order knows it of that order, and the sale may hold others.
    isRefunded === undefined ? unlessFailed(getRefunded(sale)) : isRefunded ? total : 0,
  ])
  if ([open, discount, refunded].includes(undefined)) toastShow(UNCHECKED)
  return settledSaleOf(sale, { open, discount, refunded })
}

export async function openReturn({
  outOrderSn,
  ...given
}: ReturnEditParams): Promise<ReturnOpening> {
  const params = outOrderSn ? { copyOrder: await getStoreOutForReturn(outOrderSn) } : given
  const { lines, sourceSn: copiedSn } = await getCopy(params, outOrderSn)
  const [opened, ofCopied] = await Promise.all([
    openClientOrder(RETURN_OPENING, params, lines),
    getSettledSale(copiedSn, given.isRefunded),
  ])
  const { payOrCharge, sourceSn = copiedSn } = opened.saved ?? {}
  const settled = ofCopied ?? (await getSettledSale(opened.saved?.sourceSn))
  const header = { ...opened.header, sourceSn, payOrCharge }
  return { ...opened, header, settled, isRefunded: given.isRefunded }
}

export async function openBackup(
  backup: Backup<SaleBackup>,
  opened: ReturnOpening,
): Promise<ReturnOpening | undefined> {
  const { sourceSn }: ReturnOpening['header'] = backup.header
  const [restored, settled] = await Promise.all([
    openClientBackup(RETURN_OPENING, backup, opened),
    getSettledSale(sourceSn, backup.own.isRefunded),
  ])
  return restored && { ...restored, settled, isRefunded: backup.own.isRefunded }
}
