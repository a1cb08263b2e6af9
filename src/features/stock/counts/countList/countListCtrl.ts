/*
 * Describes the list of counts to the shared document list: one tab, three filters, how the chosen
 * filters become query fields, and how a page of counts is read. Each count of a page is mapped to
 * the row shape that the list shows, and the other fields of the page pass through unchanged.
 */
import { staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import type { Saler, Storehouse } from '@/domain/company/types'
import { type DocumentFilters, periodFilter } from '@/domain/documents/list/listFilters'
import { type ListedDocument, useDocumentList } from '@/domain/documents/list/useDocumentList'
import { statusOfState } from '@/domain/documents/rules/savedDocuments'
import { LIST_STATE, ORDER_STATE } from '@/domain/documents/types'
import { joinFacts } from '@/foundation/core/text/texts'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { useScanner } from '@/foundation/services'
import { getCountPage } from '../api'
import { COUNT } from '../screens'
import type { CountHeader } from '../types'

interface CountFilters extends DocumentFilters {
  counted?: Storehouse
  maker?: Saler
}

function listedCount(count: CountHeader): ListedDocument {
  // Only a missing status falls back to `sold`; a status of 0 would be kept, because `??` looks
  // for null and undefined alone.
  const state = count.status ?? ORDER_STATE.sold
  return {
    ordersSn: count.orderNo,
    state,
    title: count.storehouseName ?? '',
    status: statusOfState(state),
    facts: [
      joinFacts(dateFormat(count.createTime, DATE_MINUTE), count.submitUserName),
      joinFacts(count.orderNo, count.remark.replace(/\s+/g, ' ')),
    ],
    figure: '',
  }
}

export function useCountList() {
  // A code scanned here means nothing, unless the next screen is already on its way.
  useScanner()

  return useDocumentList<ListedDocument, CountFilters>({
    kind: COUNT,
    tabs: [{ value: LIST_STATE.all, text: '全部' }],
    defaults: () => ({}),
    fields: [
      periodFilter(),
      storehouseFilter('counted', { withStopped: true }),
      staffFilter('maker', '制单人', { ofCompany: true }),
    ],
    // With no storehouse chosen the field is an empty string, whereas `submitUser` is then
    // undefined.
    query: ({ counted, maker }) => ({ storehouseId: counted?.id ?? '', submitUser: maker?.val }),
    async load(query) {
      const page = await getCountPage(query)
      return { ...page, rows: page.rows.map(listedCount) }
    },
  })
}
