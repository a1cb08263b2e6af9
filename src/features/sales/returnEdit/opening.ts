/*
 * Opens the return editor on a copied sale, a copied return, a store-out or a stored draft. The
 * copy is first turned into return lines with their serial numbers, then the client order is
 * opened with those lines while the money of the sale is fetched beside it. What is known of that
 * money goes into the header as its source, from which the amounts to pay out are worked out. A
 * draft names its sale only once it has been opened, so its money is fetched after that.
 */
import type { Backup } from '@/domain/documents/editor/backup'
import { kindOfNumber } from '@/domain/documents/kinds'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import type { EditorKind } from '@/domain/documents/editor/types'
import { totalPaid } from '@/domain/documents/rules/payments'
import { typedWipeZero } from '@/domain/documents/rules/returnMoney'
import type { SourceMoney } from '@/domain/documents/rules/sourceMoney'
import type { WipeZero } from '@/domain/documents/rules/wipeZero'
import { companyRounding } from '@/domain/documents/settings'
import { lastReturnChoices } from '../lastOrder'
import { returnLinePolicy } from '../linePolicy'
import { SALE_RETURN } from '../orderKinds'
import { openClientBackup, openClientOrder, type OpeningPlan } from '../editing/orderOpening'
import { getStoreOutForReturn } from './api'
import type { ReturnEditParams } from '../additions'
import { linesOfReturnCopy } from '../rules/orderLines'
import { isForAnother, saleOfDraft } from '../rules/leftOfSale'
import type { SaleBackup, SaleOpening } from '../saleEdit/types'
import { getStartLists } from '../editing/startApi'
import type { OrderGood, SavedOrder } from '../types'
import { getMoneyOfSale, type SaleMoney } from './moneyOfSale'
import { getOrderStanding } from '../api'
import { isSold } from '../rules/exchange'
import { SALE_EDITOR } from '../saleEdit/saleEditorKind'

/**
 * The sale editor with what differs for returns. The texts are spread once more because the outer
 * spread is shallow and would lose those not named here. Of a return's lines, those sold in
 * exchange are the ones that take stock.
 */
export const RETURN_EDITOR: EditorKind<SavedOrder> = {
  ...SALE_EDITOR,
  document: SALE_RETURN,
  backupName: 'backUpSaleReturnGoodsData',
  texts: { ...SALE_EDITOR.texts, editor: '销售退货', draft: '退货草稿', action: '退货' },
  takesStock: isSold,
  getStanding: (ordersSn) => getOrderStanding(ordersSn, SALE_RETURN.itemType),
}

export interface ReturnOpening extends SaleOpening {
  /** It was copied from another return. */
  isRepeated?: boolean
  header: SaleOpening['header'] & {
    /** The store-out that it was copied from. */
    outOrderSn?: string
    /** Missing while the payments go the way of what is due. */
    payOrCharge?: 0 | 1
  }
}

/**
 * Shared by openReturn and openBackup, so a restored return follows the same line policy as a
 * fresh one.
 */
const RETURN_OPENING: OpeningPlan = {
  kind: SALE_RETURN,
  policy: returnLinePolicy,
  lastChoices: lastReturnChoices,
  getLists: getStartLists,
}

/** A store-out's lines come without their ids, so each takes as many of its goods' numbers as it has pieces. */
async function getStoredOutSerialNos(outOrderSn: string, lines: readonly OrderGood[]) {
  // Shrinks as the lines take their share, so no number is given out twice. With three numbers of
  // one goods and two lines of 2 and 1 pieces, the first line takes two and the second the third.
  let left = await getOrderSerialNos(outOrderSn, SERIAL_FROM_TYPE.WHOLESALE_OUT)
  return lines.flatMap(({ id, goodsSn, quantity }) => {
    const own = left.filter((row) => row.goodsSn === goodsSn).slice(0, quantity)
    left = left.filter((row) => !own.includes(row))
    return own.map((row) => ({ ...row, ordersDtId: id }))
  })
}

async function getCopy({ copyOrder, formPage }: ReturnEditParams, outOrderSn?: string) {
  const { order = {}, goodsGroup = [] } = copyOrder ?? {}
  // The number itself tells the kind. A copied return points on to its sale through sourceSn,
  // whereas a sale is its own source.
  const isReturn = kindOfNumber(order.ordersSn ?? '') === SALE_RETURN
  const sourceSn = isReturn ? order.sourceSn : order.ordersSn
  function getSerialNos() {
    if (!goodsGroup.some((good) => good.serialnoEnable)) return []
    if (outOrderSn) return getStoredOutSerialNos(outOrderSn, goodsGroup)
    // The sale's serial numbers are offered only when the return starts from the sale's page. A
    // repeated return gets none.
    const isOfSale = !isReturn && formPage === 'saleDetail'
    return sourceSn && isOfSale ? getOrderSerialNos(sourceSn, SERIAL_FROM_TYPE.FROMSALEORDER) : []
  }
  const serialNos = await getSerialNos()
  const source = { isReturn, isStoreOut: !!outOrderSn, serialNos }
  const lines = linesOfReturnCopy(goodsGroup, returnLinePolicy(), source)
  return { lines, sourceSn, isReturn }
}

const draftOf = ({ store, header, promotions }: SaleOpening) => ({
  lines: store.lines,
  policy: store.policy,
  header,
  pointCash: promotions.pointCash,
  rounding: companyRounding('sale'),
})

/** Not every back end tells of which sale the goods of a draft are. It then stands for that itself. */
function saleOfStored(opened: SaleOpening): SourceMoney | undefined {
  const { saved, payments } = opened
  // A payOrCharge of 1 counts as nothing paid out, whatever the payments add up to.
  const paidOut = saved?.payOrCharge === 1 ? 0 : totalPaid(payments)
  return saved && saleOfDraft(draftOf(opened), paidOut)
}

/** It stays as it was typed where the sale still stands as it did then. */
function wipeZeroOfStored(opened: SaleOpening, sale: SaleMoney): WipeZero | undefined {
  const { saved, saleClient } = opened
  // A return never saved has no time to compare with, and a sale whose money has changed since
  // makes the typed figure stale. Both give undefined.
  if (!saved?.updateTime || !sale.stoodAsNowAt(saved.updateTime)) return undefined
  const ofSale = { source: sale, isForAnother: isForAnother(sale, saleClient) }
  return typedWipeZero(saved.wipeZero ?? 0, { ...draftOf(opened), ...ofSale })
}

export async function openReturn({
  outOrderSn,
  ...given
}: ReturnEditParams): Promise<ReturnOpening> {
  const params = outOrderSn
    ? { copyOrder: await getStoreOutForReturn(outOrderSn, returnLinePolicy()) }
    : given
  const { lines, sourceSn: copiedSn, isReturn: isRepeated } = await getCopy(params, outOrderSn)
  // Both need the result of getCopy but not each other, so they run side by side.
  const [opened, copied] = await Promise.all([
    openClientOrder(RETURN_OPENING, params, lines),
    getMoneyOfSale(copiedSn),
  ])
  // What the stored return names as its sale goes before the number of the copy.
  const { payOrCharge, sourceSn = copiedSn } = opened.saved ?? {}
  const sale = copied ?? (await getMoneyOfSale(opened.saved?.sourceSn))
  const source = sale ?? saleOfStored(opened)
  const header = { ...opened.header, source, sourceSn, outOrderSn, payOrCharge }
  // With a source, the header's own wipeZero is always replaced, by undefined if the sale could
  // not be read or has changed. Without a source it stays as it was opened.
  if (source) header.wipeZero = sale && wipeZeroOfStored(opened, sale)
  return { ...opened, header, isRepeated }
}

export const openBackup = (
  backup: Backup<SaleBackup>,
  opened: ReturnOpening,
): Promise<ReturnOpening | undefined> => openClientBackup(RETURN_OPENING, backup, opened)
