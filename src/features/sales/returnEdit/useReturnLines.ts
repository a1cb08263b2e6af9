/*
 * Builds the line list of a return by taking the looks of a sale's lines and replacing those that
 * differ for goods that come back. Whether a line is sold or returned is asked of the line each
 * time it is drawn, so switching its type in the store changes its marks, choice and points
 * together.
 */
import type { LineLooks } from '@/domain/documents/editor/lineMarks'
import type { EditedDocument } from '@/domain/documents/editor/types'
import type { Heading } from '@/domain/documents/editor/useHeading'
import { useLineList } from '@/domain/documents/editor/useLineList'
import { limitPriceToast } from '@/domain/lines/limitPriceToast'
import { isTaken } from '@/domain/lines/refusals'
import { GOODS_TRADE_TYPE, type OrderLine } from '@/domain/lines/rules/types'
import { saleLineLooks } from '../editing/lineLooks'
import { isShortOfBatch, isSold } from '../rules/exchange'
import type { Returnable } from './useReturnable'

const { WHOLESALE, REJECT } = GOODS_TRADE_TYPE

/** The list in which each line says whether it comes back or goes in exchange, and can be switched. */
export function useReturnLines(
  order: EditedDocument & { heading: Heading; returnable: Returnable },
  partyId: () => number,
) {
  const { store, returnable } = order
  const sold = saleLineLooks(store)

  const changeSaleReturnType = (line: OrderLine) =>
    isTaken(store.setType(line, isSold(line) ? REJECT : WHOLESALE))

  // The price limit is only mentioned for a copy that the store has accepted.
  function copyLine(line: OrderLine) {
    if (isTaken(store.copyLine(line))) limitPriceToast(store, [line])
  }

  // The sale's looks are spread first, so that the entries below override them.
  const looks: LineLooks = {
    ...sold,
    // Goods in exchange keep the marks of a sale, and returned goods show whether too many come
    // back.
    marks: (line) => (isSold(line) ? (sold.marks?.(line) ?? []) : returnable.marksOf(line)),
    // The text names what the line is now, not what choosing it would make of it.
    choices: (line) => [
      {
        ...(isSold(line) ? { text: '换货', tone: 'warning' } : { text: '退货' }),
        icon: 'exchange',
        choose: changeSaleReturnType,
      },
    ],
    isShortOfBatch,
    takesPoints: (line) => isSold(line) && !!sold.takesPoints?.(line),
  }

  return useLineList(order, {
    partyId,
    looks,
    sorting: { isReturn: true, isIntroduced: true },
    keepsBatches: true,
    // Where the list offers no removal, the entry stays undefined.
    menuOf: (line, { remove }) => [
      { text: '复制此商品', icon: 'description-o', run: () => copyLine(line) },
      remove && { ...remove, text: '删除此商品' },
    ],
  })
}
