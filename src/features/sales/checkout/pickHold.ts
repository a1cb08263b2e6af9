/*
 * Lets the cashier pick one of the held baskets from a paged list that can be searched by order
 * number.
 */
import { AppContext } from '@/foundation/core/appContext'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { joinFacts } from '@/foundation/core/text/texts'
import { dateFormat } from '@/foundation/core/time/dates'
import { choosePaged } from '@/foundation/widgets'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import { getOrderPage } from '../saleList/api'
import { SALE } from '../orderKinds'
import type { OrderRow } from '../saleList/types'

/** The sale list's drafts, without leaving the till. */
export const pickHold = (openSn?: string) =>
  choosePaged<OrderRow>({
    title: '取单',
    placeholder: '单号',
    emptyText: '没有挂单',
    // The state is fixed here, so paging and searching stay within the drafts.
    load: (page, ordersSn) => getOrderPage(SALE, { page, ordersSn, state: ORDER_STATE.draft }),
    // The order number identifies a row, and `openSn` is one too, so the basket now open can be
    // marked.
    key: (hold) => hold.ordersSn,
    // An empty client name falls back as well as a missing one.
    text: (hold) =>
      joinFacts(lbCurrency(getTotalAmount(hold)), hold.clientName || AppContext.noClientName),
    note: (hold) =>
      joinFacts(dateFormat(hold.businessTime, 'MM-dd hh:mm'), hold.ordersSn, hold.remark),
    selected: openSn,
  })
