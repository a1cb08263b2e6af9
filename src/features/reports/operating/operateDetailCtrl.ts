/*
 * Holds the state of the operating detail screen: the chosen period and storehouse, the loaded
 * figures and the taps that lead on. `query` is the one source; `condition` derives from it what
 * other reports are given. Today's sales, balances and stock load separately, and the latter two
 * are read again when related data goes stale. Changes replace `query` as a whole, since its ref
 * is shallow.
 */
import { computed, shallowRef } from 'vue'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { getUserAccResource } from '@/foundation/core/appContext'
import { go, useLoad, useScreen } from '@/foundation/platform'
import { onNewDay, type OpenPeriod, type Period, presetPeriod } from '@/foundation/widgets'
import { getBalanceSummary, getStockTotals } from '../overview/overviewApi'
import { useAnswer } from '../parts/useAnswer'
import { timePeriodOf } from '../timePeriods'
import { getSaleDetailData, type OperatingQuery } from './operatingApi'

/**
 * No begin means all time. A period that has no name of its own is called 'other', and its dates
 * go along in any case.
 */
const daysOf = (period: OpenPeriod = {}) => ({
  timePeriod: period.begin ? (timePeriodOf(period) ?? 'other') : 'all',
  beginTime: period.begin,
  endTime: period.end,
})

export function useOperateDetail() {
  const screen = useScreen()
  const query = shallowRef<OperatingQuery>({ period: presetPeriod('today') })

  // Each choice reads the period's sales anew: those of today must not be older beside them.
  const today = useAnswer(
    () => query.value,
    () => getSaleDetailData(presetPeriod('today')),
    ['documents'],
  )
  // The loader works out today when it runs, so a reload after midnight asks for the new day.
  onNewDay(today.reload)
  const balances = useLoad(getBalanceSummary)
  const mayViewStock = getUserAccResource('goodsStoredView')
  // Without the right no request is made and the stock stays undefined.
  const stock = useLoad(async () => (mayViewStock ? getStockTotals() : undefined))
  screen.onStale(['documents', 'balances'], balances.reload)
  screen.onStale(['documents', 'stock', 'goods'], stock.reload)

  const condition = computed(() => {
    const { period, storeHouse } = query.value
    // The reports expect a choice as `val` and `text`, not as `id` and `name`.
    const chosen = storeHouse && { val: storeHouse.id, text: storeHouse.name }
    return { ...daysOf(period), storeHouse: chosen }
  })

  function goSaleReport(start: object) {
    // `go` gets no parameters here, so the condition has to be in the cache before the screen is
    // opened.
    lruPersistCache.put('saleQueryCondition', JSON.stringify(start))
    return go('eventmenu.saleReportDetail')
  }

  function goPurchaseReport() {
    lruPersistCache.put('purchaseQueryCondition', JSON.stringify(condition.value))
    return go('eventmenu.purchaseReportByGoods')
  }

  const goFlow = () =>
    go('eventmenu.accountFinanceRecord', {
      createTimeBegin: query.value.period?.begin,
      createTimeEnd: query.value.period?.end,
    })

  return {
    query,
    loads: { today, balances, stock },
    mayViewStock,
    // An undefined period is a valid choice and stands for all time; the storehouse stays.
    setPeriod: (period?: Period) => void (query.value = { ...query.value, period }),
    async chooseStorehouse() {
      const selectedId = query.value.storeHouse?.id
      const storeHouse = await pickStorehouse({ withStopped: true, selectedId })
      // When the picker gives nothing back, the former storehouse stays. Taking it away is left to
      // `dropStorehouse`.
      if (storeHouse) query.value = { ...query.value, storeHouse }
    },
    dropStorehouse: () => void (query.value = { period: query.value.period }),
    taps: {
      sales: () => goSaleReport(condition.value),
      // Uses today whatever period is chosen, and leaves the storehouse out, as the figure itself
      // is loaded without one.
      todaysSales: () => goSaleReport(daysOf(presetPeriod('today'))),
      purchases: goPurchaseReport,
      accounts: goFlow,
      clients: () => go('eventmenu.clientDebt'),
      suppliers: () => go('eventmenu.supplierAcc'),
      stock: () => go('eventmenu.stockSearch', { saleDepot: null }),
      warnings: getUserAccResource('storehouseMan')
        ? () => go('eventmenu.stockWarnList', { existsNumber: 1, saleDepot: null })
        : undefined,
    },
  }
}
