/*
 * Loads the daily sales of a goods item and shapes them into a chart of amounts, profits and
 * quantities. Nothing is read until the section is open, which takes both the remembered opening
 * and the right to the report. From then on load runs when the goods change, when the screen is
 * entered and when open is called, and chart follows from days.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { cut, roundHalfUp } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { dateFormat, getOffsetDayBegin } from '@/foundation/core/time/dates'
import { checkRight, useScreen } from '@/foundation/platform'
import type { Chart } from '@/foundation/widgets'
import { getSalesByDay, type SoldDay } from '../../api/statistics'

const RIGHT = 'totalSaleReportView'
const REFUSED = '您没有销售报表的查看权限，请联系贵公司负责人授权'
/** Once the user has opened it, it stands open on every visit. */
const wasOpened = remembered('showStoreSearchScanCtrl', { for: 'user', as: ['1', '0'] })

function chartOf(days: SoldDay[]): Chart {
  const { pricePrecision, quantityPrecision, currencySymbol } = ServerConfig
  // A missing amount or profit is drawn as 0.
  const money = (amount = 0) => roundHalfUp(amount, pricePrecision)
  const text = (amount: number) => lbCurrency(amount)
  return {
    places: days.map(({ calDate }) => dateFormat(calDate, 'MM-dd')),
    series: [
      {
        name: '日销售额',
        kind: 'bar',
        isStacked: true,
        text,
        values: days.map(({ amount }) => money(amount)),
      },
      {
        name: '日毛利',
        kind: 'bar',
        isStacked: true,
        text,
        // Without the right to see costs, no profits arrive.
        values: getUserAccResource('goodsManPurchasePrice')
          ? days.map(({ sumGrossProfit }) => money(sumGrossProfit))
          : [],
      },
      {
        name: '日销售量',
        kind: 'line',
        usesSecondAxis: true,
        values: days.map(({ quantity }) => cut(quantity, quantityPrecision)),
      },
    ],
    axes: [{ name: `单位(${currencySymbol})` }, { name: '销售量' }],
  }
}

/** What was sold of a goods item on each of the last thirty days. */
export function useDailySales(goodsSn: () => string) {
  // The remembered opening alone is not enough: a user who has lost the right finds the section
  // closed, and load does nothing.
  const isOpen = computed(() => wasOpened.value && getUserAccResource(RIGHT))
  const days = shallowRef<SoldDay[]>()
  const isLoading = ref(false)

  async function load() {
    if (!isOpen.value) return
    const asked = goodsSn()
    isLoading.value = true
    // The old chart is taken away first, so the sales of one spec never stand under another while
    // loading. After a failure it stays away.
    days.value = undefined
    // The range runs from the start of the day 29 days ago to the start of tomorrow, so today is
    // included: on 30 June it covers 1 June up to 1 July, thirty days.
    const sold = await unlessFailed(
      getSalesByDay({
        goodsSn: asked,
        createTimeBegin: getOffsetDayBegin(Date.now(), -29),
        createTimeEnd: getOffsetDayBegin(Date.now(), 1),
      }),
    )
    // Another spec has been chosen meanwhile.
    if (asked !== goodsSn()) return
    // An outdated answer returns before this point and leaves isLoading alone, because the load
    // started for the newer goods will clear it.
    days.value = sold
    isLoading.value = false
  }

  watch(goodsSn, load)
  useScreen().onEnter(load)

  function open(): boolean {
    if (!checkRight(RIGHT, { toast: REFUSED })) return false
    // Has to come before load, which returns at once while isOpen is false.
    wasOpened.value = true
    void load()
    return true
  }

  // Undefined while loading and after a failure alike; isLoading tells the two apart. An empty
  // list of days still makes a chart.
  const chart = computed(() => days.value && chartOf(days.value))
  return { isOpen, isLoading, chart, open }
}
