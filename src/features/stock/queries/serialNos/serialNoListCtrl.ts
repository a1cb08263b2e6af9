/*
 * Drives the list of serial numbers. The serial number typed on the screen and the filters are
 * joined into one query, from which empty fields are dropped before the page is requested. The
 * warehouse is an ordinary filter here, so it is neither remembered nor checked again before each
 * request.
 */
import { ref } from 'vue'
import { storehouseFilter } from '@/domain/company/pickers/filterFields'
import { withoutEmptyFields } from '@/foundation/core/http'
import { useScreen } from '@/foundation/platform'
import { useFilters, usePagedList } from '@/foundation/widgets'
import { getSerialNoPage } from '../api'
import { BUSINESS_OPTIONS, scanWords } from '../shown'
import { goodsFields, type StockFilters, wordsQuery } from '../stockFilters'
import type { Named } from '../types'

/**
 * The range of stock quantities is left out of the shared filters, and goodsFields alone supplies
 * the category and brand pickers.
 */
interface SerialFilters extends Omit<StockFilters, 'number'> {
  goodsName?: string
  ordersSn?: string
  depot?: Named
  type?: number
}

export function useSerialNoList() {
  const serialNo = ref('')
  const filters = useFilters<SerialFilters>(
    () => ({}),
    () => [
      {
        kind: 'text',
        key: 'goodsName',
        label: '商品',
        placeholder: '名称/货号/条码',
        scan: scanWords,
      },
      { kind: 'text', key: 'ordersSn', label: '单号' },
      storehouseFilter('depot', { ofCompany: true }),
      ...goodsFields,
      { kind: 'chips', key: 'type', label: '业务类型', options: BUSINESS_OPTIONS },
    ],
  )

  const list = usePagedList({
    // The text for the goods is spread over three fields: "SP1" is sent as barCode, goodsSn and
    // goodsName. An empty text adds none of them.
    query() {
      const { goodsName, ordersSn, depot, category, bland, type } = filters.values.value
      return withoutEmptyFields({
        ...wordsQuery(goodsName),
        serialNo: serialNo.value,
        ordersSn,
        type,
        storehouseId: depot?.id,
        blandId: bland?.id,
        // Here a category does not include those below it.
        categoryIdsStr: category?.id,
      })
    },
    load: getSerialNoPage,
    key: ({ key }) => key,
  })
  useScreen().onStale(['stock', 'goods'], list.reload)

  return { serialNo, filters, list }
}
