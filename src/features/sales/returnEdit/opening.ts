import type { Backup } from '@/domain/documents/editor/backup'
import { kindOfNumber } from '@/domain/documents/kinds'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import { lastReturnChoices } from '../lastOrder'
import { returnLinePolicy } from '../linePolicy'
import { SALE_RETURN } from '../orderKinds'
import { openClientBackup, openClientOrder, type OpeningPlan } from '../editing/orderOpening'
import { getStoreOutForReturn } from './api'
import type { ReturnEditParams } from '../room'
import { linesOfReturnCopy } from '../rules/orderLines'
import type { SaleBackup, SaleOpening } from '../saleEdit/types'
import { getStartLists } from '../editing/startApi'
import type { OrderGood } from '../types'

export interface ReturnOpening extends SaleOpening {
  /** The client has her money back already. */
  isRefunded?: boolean
  header: SaleOpening['header'] & {
    /** The sale that it was copied from. */
    sourceSn?: string
    /** Missing while the payments go the way of what is due. */
    payOrCharge?: 0 | 1
  }
}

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

export async function openReturn({
  outOrderSn,
  ...given
}: ReturnEditParams): Promise<ReturnOpening> {
  const params = outOrderSn ? { copyOrder: await getStoreOutForReturn(outOrderSn) } : given
  const { lines, sourceSn } = await getCopy(params, outOrderSn)
  const opened = await openClientOrder(RETURN_OPENING, params, lines)
  const payOrCharge = opened.saved?.payOrCharge
  const header = { ...opened.header, sourceSn, payOrCharge }
  return { ...opened, header, isRefunded: given.isRefunded }
}

export async function openBackup(
  backup: Backup<SaleBackup>,
  opened: ReturnOpening,
): Promise<ReturnOpening | undefined> {
  const restored = await openClientBackup(RETURN_OPENING, backup, opened)
  return restored && { ...restored, isRefunded: backup.own.isRefunded }
}
