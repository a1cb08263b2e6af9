/*
 * Drives the list of sales and the list of returns, told apart by the screen name. The shared
 * document list gets the kind, the filters, a loader and a route, and calls these as needed.
 * Loading also fills a map of industry types, which the route reads when an order is opened. For
 * sales the last tab can be remembered per user.
 */
import { watch } from 'vue'
import { stateTabs, useDocumentList } from '@/domain/documents/list/useDocumentList'
import { useNumberScan } from '@/domain/documents/list/useNumberScan'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import { goByName, useScreen } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { remembered } from '@/foundation/core/remembered'
import { customPictureItem } from '../customPicture'
import { getOrderIndustryTypes } from '../homeTextile/homeTextile'
import { getOrderPage } from './api'
import { kindOfState, type OrderKind, SALE, SALE_RETURN } from '../orderKinds'
import { listedOrder } from './listedOrder'
import { noOrderFilters, ORDER_PERIOD, orderFilterFields, ownQuery } from './orderFilters'

const lastState = remembered('saleListQueryState_', { for: 'user' })

/** The sale list opens on the tab that its user looked at last. */
function rememberedTab(kind: OrderKind) {
  // Returns do not take part, so their list neither reads nor overwrites the tab kept for sales.
  const isKept = !kind.isReturn && !setting('isDisabledSaleListTabState')
  return {
    // The state is kept as text and looked up among the present tabs, so a value that matches none
    // of them gives undefined.
    read: () =>
      stateTabs(kind).find(({ value }) => isKept && String(value) === lastState.value)?.value,
    write(state: number) {
      if (isKept) lastState.value = String(state)
    },
  }
}

export function useSaleList() {
  const screen = useScreen<'eventmenu.saleList'>()
  const kind = kindOfState(screen.name)
  const lastTab = rememberedTab(kind)

  /** Looked up beside each page, so that a tap on an order need not wait for it. */
  const industryTypes = new Map<string, number>()

  async function load(query: object) {
    const page = await getOrderPage(kind, query)
    // Not awaited, so the rows appear without it. An order opened before its type has arrived, or
    // one for which none was found, goes out with the UNKNOWN type.
    void getOrderIndustryTypes(page.rows.map((row) => row.ordersSn)).then((found) =>
      found.forEach((type, ordersSn) => industryTypes.set(ordersSn, type)),
    )
    return { ...page, rows: page.rows.map((row) => listedOrder(kind, row)) }
  }

  // A queryState in the screen's parameters wins over the remembered tab; as only null and
  // undefined fall through, a state of 0 still counts.
  const documents = useDocumentList({
    kind,
    firstTab: screen.params.queryState ?? lastTab.read(),
    defaults: noOrderFilters,
    fields: orderFilterFields(kind),
    period: ORDER_PERIOD,
    party: clientFilter('party'),
    query: ownQuery,
    load,
    route: ({ ordersSn, awaitsRest }) => ({
      editor: awaitsRest ? 'eventmenu.salePartialPayment' : undefined,
      params: { orderIndustryType: industryTypes.get(ordersSn) ?? SALE_ORDER_TYPE.UNKNOWN.id },
    }),
  })
  // The tab is stored when the list's starts value changes, with whatever tab is current at that
  // moment.
  watch(documents.list.starts, () => lastTab.write(documents.tab.value))

  const { scanWithCamera, scannerItem } = useNumberScan(documents)

  // The menu leads to the opposite list: from sales to returns and back.
  const other = kind.isReturn ? SALE : SALE_RETURN
  const menu = () => [
    documents.batchPrintItem,
    scannerItem,
    { text: other.texts.list, icon: 'orders-o', run: () => goByName(other.states.list) },
    customPictureItem(),
    operationRecordsItem(),
  ]

  return { documents, menu, scanWithCamera }
}
