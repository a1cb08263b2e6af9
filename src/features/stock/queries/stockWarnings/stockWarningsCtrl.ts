/*
 * Drives the list of goods with stock warnings. It starts from the filters, search key and
 * warehouse that the stock search hands over, or from the remembered warehouse when none is given.
 * Each load checks the warehouse, builds the shared stock fields and adds this screen's own
 * switches.
 */
import { ref } from 'vue'
import { getStockStorehouses } from '@/domain/company/api'
import { joinFacts } from '@/foundation/core/text/texts'
import { useScreen } from '@/foundation/platform'
import { useFilters, usePagedList } from '@/foundation/widgets'
import { getWarningPage } from '../api'
import { quantityText } from '../shown'
import {
  goodsFields,
  SHARED_STOREHOUSE_KEY,
  type StockFilters,
  stockQuery,
  stockRangeField,
  useStockSwitches,
} from '../stockFilters'
import { inUserConfig, useStorehouseChoice } from '../storehouseChoice'
import type { StockRow } from '../types'

/**
 * Tests for undefined, so a limit of 0 is still shown. Goods with one limit get only that part of
 * the text.
 */
export const limitsOf = ({ warnNumberLow: low, warnNumberTop: top }: StockRow) =>
  joinFacts(
    low !== undefined && `下限 ${quantityText(low)}`,
    top !== undefined && `上限 ${quantityText(top)}`,
  )

export function useStockWarnings() {
  const screen = useScreen<'eventmenu.stockWarnList'>()
  const { saleDepot, category, bland, minNumber, maxNumber } = screen.params
  const searchKey = ref(screen.params.searchKey ?? '')
  const switches = useStockSwitches('storeWarning')
  const filters = useFilters<StockFilters>(
    () => ({}),
    () => [...goodsFields, stockRangeField()],
  )
  // Set before the list is created, so that its first query already carries the filters handed
  // over. Limits that were not given stay undefined and are sent as empty strings.
  filters.set({ category, bland, number: { min: minNumber, max: maxNumber } })
  const storehouse = useStorehouseChoice({
    offered: getStockStorehouses,
    memory: inUserConfig(SHARED_STOREHOUSE_KEY),
    handedOver: saleDepot,
  })

  const list = usePagedList({
    query: () => ({
      ...filters.values.value,
      searchKey: searchKey.value,
      shown: switches.values.value,
      id: storehouse.chosen.value?.id,
    }),
    // The switches are added last and under their own names, because stockQuery picks out only the
    // fields it knows and would drop them.
    async load(page, asked) {
      const query = await stockQuery(asked, await storehouse.checkedId())
      return getWarningPage(page, { ...query, ...asked.shown })
    },
    key: (row) => `${row.goodsSn}-${row.storehouseId}`,
  })
  screen.onStale(['stock', 'goods', 'storehouses'], list.reload)

  return { searchKey, filters, switches, storehouse, list }
}
