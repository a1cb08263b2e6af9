import type { Backup } from '@/domain/documents/editor/backup'
import { kindOfNumber } from '@/domain/documents/kinds'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import type { EditorKind } from '@/domain/documents/editor/types'
import { lastReturnChoices } from '../lastOrder'
import { returnLinePolicy } from '../linePolicy'
import { SALE_RETURN } from '../orderKinds'
import { openClientBackup, openClientOrder, type OpeningPlan } from '../editing/orderOpening'
import { getStoreOutForReturn } from './api'
import type { ReturnEditParams } from '../additions'
import { linesOfReturnCopy } from '../rules/orderLines'
import type { SaleBackup, SaleOpening } from '../saleEdit/types'
import { getStartLists } from '../editing/startApi'
import type { OrderGood, SavedOrder } from '../types'
import { getSettledSale, type SaleOfReturn } from './settledSale'
import { getOrderState } from '../api'
import { isSold } from '../rules/exchange'
import { SALE_EDITOR } from '../saleEdit/saleEditorKind'

export const RETURN_EDITOR: EditorKind<SavedOrder> = {
  ...SALE_EDITOR,
  document: SALE_RETURN,
  backupName: 'backUpSaleReturnGoodsData',
  texts: { ...SALE_EDITOR.texts, editor: '销售退货', draft: '退货草稿', action: '退货' },
  takesStock: isSold,
  getState: (ordersSn) => getOrderState(ordersSn, SALE_RETURN.itemType),
}

export interface ReturnOpening extends SaleOpening {
  /** The money of the sale whose goods come back, where it is known. */
  settled?: SaleOfReturn
  /** It was copied from another return. */
  isRepeated?: boolean
  header: SaleOpening['header'] & {
    /** The sale that it was copied from, or that the copied return was. */
    sourceSn?: string
    /** The store-out that it was copied from. */
    outOrderSn?: string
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
  const sourceSn = isReturn ? order.sourceSn : order.ordersSn
  function getSerialNos() {
    if (!goodsGroup.some((good) => good.serialnoEnable)) return []
    if (outOrderSn) return getStoredOutSerialNos(outOrderSn, goodsGroup)
    const isOfSale = !isReturn && formPage === 'saleDetail'
    return sourceSn && isOfSale ? getOrderSerialNos(sourceSn, SERIAL_FROM_TYPE.FROMSALEORDER) : []
  }
  const serialNos = await getSerialNos()
  const source = { isReturn, isStoreOut: !!outOrderSn, serialNos }
  const lines = linesOfReturnCopy(goodsGroup, returnLinePolicy(), source)
  return { lines, sourceSn, isReturn }
}

export async function openReturn({
  outOrderSn,
  ...given
}: ReturnEditParams): Promise<ReturnOpening> {
  const params = outOrderSn ? { copyOrder: await getStoreOutForReturn(outOrderSn) } : given
  const { lines, sourceSn: copiedSn, isReturn: isRepeated } = await getCopy(params, outOrderSn)
  const [opened, ofCopied] = await Promise.all([
    openClientOrder(RETURN_OPENING, params, lines),
    getSettledSale(copiedSn),
  ])
  const { payOrCharge, sourceSn = copiedSn } = opened.saved ?? {}
  const settled = ofCopied ?? (await getSettledSale(opened.saved?.sourceSn))
  const header = { ...opened.header, sourceSn, outOrderSn, payOrCharge }
  // Unless nothing was let off the sale, a draft was stored with its goods' part of that.
  if (header.wipeZero && settled?.letOff !== 0) header.wipeZero.by = 'sale'
  return { ...opened, header, settled, isRepeated }
}

export async function openBackup(
  backup: Backup<SaleBackup>,
  opened: ReturnOpening,
): Promise<ReturnOpening | undefined> {
  const { sourceSn }: ReturnOpening['header'] = backup.header
  const [restored, settled] = await Promise.all([
    openClientBackup(RETURN_OPENING, backup, opened),
    getSettledSale(sourceSn),
  ])
  return restored && { ...restored, settled }
}
