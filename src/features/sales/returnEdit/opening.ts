import type { Backup } from '@/domain/documents/editor/backup'
import { kindOfNumber } from '@/domain/documents/kinds'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import { lastReturnChoices } from '../lastOrder'
import { returnLinePolicy } from '../linePolicy'
import { SALE_RETURN } from '../orderKinds'
import { openClientBackup, openClientOrder, type OpeningPlan } from '../orderOpening'
import { getStoreOutForReturn } from '../returnApi'
import type { ReturnEditParams } from '../room'
import { linesOfReturnCopy } from '../rules/orderLines'
import type { SaleBackup, SaleOpening } from '../saleEdit/types'
import { getStartLists } from '../startApi'

export interface ReturnOpening extends SaleOpening {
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

async function getCopy({ copyOrder, formPage }: ReturnEditParams) {
  const { order = {}, goodsGroup = [] } = copyOrder ?? {}
  const isReturn = kindOfNumber(order.ordersSn ?? '') === SALE_RETURN
  const sourceSn = isReturn ? undefined : order.ordersSn
  const hasSerialNos = formPage === 'saleDetail' && goodsGroup.some((good) => good.serialnoEnable)
  const serialNos =
    sourceSn && hasSerialNos
      ? await getOrderSerialNos(sourceSn, SERIAL_FROM_TYPE.FROMSALEORDER)
      : []
  const lines = linesOfReturnCopy(goodsGroup, returnLinePolicy(), { isReturn, serialNos })
  return { lines, sourceSn }
}

export async function openReturn({
  outOrderSn,
  ...given
}: ReturnEditParams): Promise<ReturnOpening> {
  const params = outOrderSn ? { copyOrder: await getStoreOutForReturn(outOrderSn) } : given
  const { lines, sourceSn } = await getCopy(params)
  const opened = await openClientOrder(RETURN_OPENING, params, lines)
  const payOrCharge = opened.saved?.payOrCharge
  return { ...opened, header: { ...opened.header, sourceSn, payOrCharge } }
}

export const openBackup = (backup: Backup<SaleBackup>, opened: ReturnOpening) =>
  openClientBackup(RETURN_OPENING, backup, opened)
