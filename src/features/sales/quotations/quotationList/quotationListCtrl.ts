/*
 * Feeds the quotation list: pages of rows filtered by `searchKey`, the actions on a row, and the
 * ways to detail and editor. It reloads when documents go stale, which a save in the editor
 * causes, and on return to the screen.
 */
import { ref } from 'vue'
import { go, useScreen, withSpinner } from '@/foundation/platform'
import { showActions, useLongPress, usePagedList } from '@/foundation/widgets'
import { getQuotation, getQuotations } from '../api'
import { deleteQuotationItem } from '../deleteQuotation'
import { changeWholesaleOrder } from '../toSale'
import type { ListedQuotation } from '../types'

export function useQuotationList() {
  const screen = useScreen<'eventmenu.orderQuotation'>()
  const searchKey = ref('')
  // A row with an id of 0 gets no key.
  const list = usePagedList({
    query: () => ({ searchKey: searchKey.value }),
    load: (page, query) => getQuotations(query.searchKey, page),
    key: ({ id }) => id || undefined,
  })
  screen.onStale('documents', list.reload)
  screen.onReturn(list.reload)

  const goQuotationDetail = (priceOrderId: number) =>
    go('eventmenu.orderQuotationDetail', { priceOrderId })

  const { isSaleQuotation, priceOrderId } = screen.params
  // With both params given, the detail opens at once, while the list is still set up behind it.
  if (isSaleQuotation && priceOrderId) void goQuotationDetail(priceOrderId)

  const operateQuotation = ({ id, priceOrderSn }: ListedQuotation) =>
    showActions([
      { text: '查看详情', run: () => goQuotationDetail(id) },
      {
        text: '转销售单',
        // A listed row carries no lines, so the whole quotation is read before it becomes a sale.
        run: async () => changeWholesaleOrder(await withSpinner(getQuotation(id)), screen),
      },
      { text: '删除', danger: true, run: () => deleteQuotationItem(priceOrderSn) },
    ])

  return {
    searchKey,
    list,
    goQuotationDetail,
    operateQuotation,
    longPress: useLongPress(operateQuotation),
    goOrderQuotationEdit: () => go('eventmenu.orderQuotationEdit'),
  }
}
