/*
 * Turns an order row into the entry that the document list shows, with title, facts, total and one
 * short note beside the figure. The row has to be completed by the page request first, as its
 * remark and payments are used without a check.
 */
import type { ListedDocument } from '@/domain/documents/list/useDocumentList'
import { statusOfState, totalText } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import { AppContext } from '@/foundation/core/appContext'
import { lbAmount, lbMoney } from '@/foundation/core/numbers/money'
import { joinFacts } from '@/foundation/core/text/texts'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { openDebt, type OrderKind, SALE_RETURN } from '../orderKinds'
import type { OrderRow } from './types'
import { getAllPayAmount, isCombinedPay, isPartlyPaid } from '@/domain/documents/rules/onlinePays'

/**
 * The first matching case wins, so a sold order with 20 still open shows the debt even when its
 * payment was combined. A missing receiptRemain counts as 0 and matches neither of the first two
 * cases.
 */
function figureNote({ isReturn }: OrderKind, order: OrderRow) {
  const { receiptRemain = 0 } = order
  // An exchange can leave a debt as well.
  if (order.state === ORDER_STATE.sold && receiptRemain > 0) {
    const { label, owed } = openDebt()
    return { text: `${label} ${lbMoney(receiptRemain)}`, owed }
  }
  // What of that has covered a debt is not listed, so only the return itself tells how much it was.
  if (order.state === ORDER_STATE.sold && isReturn && receiptRemain < 0) {
    return { text: SALE_RETURN.texts.open }
  }
  if (order.state === ORDER_STATE.sold && isCombinedPay(order.saleCombinedPays)) {
    return { text: '组合支付' }
  }
  // Gives false for an order that is no draft and 0 for a draft without payments; both end up
  // without a note.
  const paidInAdvance = order.state === ORDER_STATE.draft && getAllPayAmount(order.saleCombinedPays)
  return paidInAdvance ? { text: `已付 ${lbAmount(paidInAdvance)}` } : undefined
}

/**
 * Runs of white space in the remark, line breaks included, become one space. The flag awaitsRest
 * stays false for returns, and the list uses it to choose the editor.
 */
export function listedOrder(
  kind: OrderKind,
  order: OrderRow,
): ListedDocument & { awaitsRest: boolean } {
  const { ordersSn, state, printCounts } = order
  return {
    ordersSn,
    state,
    printCounts,
    title: order.clientName || AppContext.noClientName,
    status: statusOfState(state),
    facts: [
      joinFacts(dateFormat(order.businessTime, DATE_MINUTE), order.salerName),
      joinFacts(ordersSn, order.remark.replace(/\s+/g, ' ')),
    ],
    figure: totalText(order),
    figureNote: figureNote(kind, order),
    awaitsRest: !kind.isReturn && isPartlyPaid(order.saleCombinedPays),
  }
}
