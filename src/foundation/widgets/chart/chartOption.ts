/*
 * Turns a `Chart` into the option object that ECharts draws from. The direction of the chart
 * decides which of x and y carries the places, and each series then points to a value axis by its
 * index on the other one. The tip is built only when a place is touched, from the same chart that
 * the option was made for, so its figures come from the chart's own series.
 */
import type { BarSeriesOption, LineSeriesOption } from 'echarts/charts'
import type { GridComponentOption, TooltipComponentOption } from 'echarts/components'
import type { ComposeOption } from 'echarts/core'
import { valueText, type Chart, type ChartAxis, type ChartSeries } from './chart'

export type ChartOption = ComposeOption<
  BarSeriesOption | LineSeriesOption | GridComponentOption | TooltipComponentOption
>

const INK = '#687078'
const LINE = '#eceef0'

/** Nodes with plain text, as names come from whoever typed them. */
function tipOf(chart: Chart, colors: readonly string[], place: number): HTMLElement {
  const tip = document.createElement('div')
  const title = tip.appendChild(document.createElement('strong'))
  const name = chart.places[place] ?? ''
  title.textContent = chart.tipTitle?.(name) ?? name
  // Goes through the chart's series, not the touched points: a bar that writes its values is drawn
  // as two series and would get two rows.
  chart.series.forEach((series, index) => {
    const row = tip.appendChild(document.createElement('div'))
    const dot = row.appendChild(document.createElement('i'))
    dot.className = 'chart__dot'
    // Without a colour of its own, the series takes the one at its index; `INK` steps in when
    // `colors` is too short.
    dot.style.background = series.color ?? colors[index] ?? INK
    row.append(`${series.name}: ${valueText(series, place)}`)
  })
  return tip
}

function drawnSeries(
  series: ChartSeries,
  isSideways: boolean,
): (BarSeriesOption | LineSeriesOption)[] {
  const second = series.usesSecondAxis ? 1 : 0
  const outside = isSideways ? ('right' as const) : ('top' as const)
  const shared = {
    name: series.name,
    data: series.values,
    color: series.color,
    stack: series.isStacked ? 'stack' : undefined,
    ...(isSideways ? { xAxisIndex: second } : { yAxisIndex: second }),
    label: series.writesValues && {
      show: true,
      position: series.writesValues === 'inside' ? ('insideLeft' as const) : outside,
      color: series.writesValues === 'inside' ? '#1b1f23' : INK,
      fontSize: 11,
      textBorderColor: series.writesValues === 'inside' ? undefined : '#fff',
      textBorderWidth: 3,
      formatter: ({ dataIndex }: { dataIndex: number }) => valueText(series, dataIndex),
    },
  }
  if (series.kind === 'bar') {
    // The label is taken off the visible bar, so that each value is written once, by the unseen
    // twin. The twin keeps the same data and stack, which puts its labels at the visible bar's
    // height.
    const { label, ...rest } = shared
    const bar = { ...rest, type: 'bar' as const, barMaxWidth: 28 }
    // A line would hide the values that it crosses. They stand above it, at bars that are not seen.
    const unseen = { ...bar, label, color: 'transparent', barGap: '-100%', z: 4 }
    return label ? [bar, unseen] : [bar]
  }
  return [
    {
      ...shared,
      type: 'line',
      smooth: series.isSmooth,
      symbolSize: 6,
      areaStyle: series.isFilled ? { opacity: 0.25 } : undefined,
    },
  ]
}

/**
 * Grid lines come only from the first axis of an upright chart. A tight axis is pinned to its
 * data; otherwise an upright one gets a tenth of the data's span as headroom, so values from 20 to
 * 120 ask for 130 before rounding.
 */
function valueAxis(axis: ChartAxis = {}, isSecond: boolean, isSideways: boolean) {
  return {
    type: 'value' as const,
    name: axis.name,
    nameTextStyle: { color: INK },
    axisLabel: { color: INK, formatter: axis.label, hideOverlap: true },
    splitLine: { show: !isSecond && !isSideways, lineStyle: { color: LINE } },
    splitNumber: axis.parts,
    scale: axis.isTight,
    ...(axis.isTight && { min: 'dataMin' as const, max: 'dataMax' as const }),
    boundaryGap: axis.isTight || isSideways ? undefined : ([0, '10%'] as [number, string]),
  }
}

export function chartOption(
  chart: Chart,
  colors: readonly string[],
  fontFamily?: string,
): ChartOption {
  const isSideways = !!chart.isSideways
  const [first, second] = chart.axes ?? []
  // ECharts counts a vertical category axis from the bottom up, so a sideways chart needs
  // `inverse` to have its first place at the top.
  const places = {
    type: 'category' as const,
    data: chart.places,
    name: chart.placesName,
    nameLocation: 'start' as const,
    nameTextStyle: { color: INK },
    inverse: isSideways,
    axisTick: { alignWithLabel: true },
    axisLine: { lineStyle: { color: LINE } },
    axisLabel: {
      color: INK,
      fontSize: 11,
      interval: 0,
      hideOverlap: true,
      ...(isSideways && { width: 132, overflow: 'break' as const }),
    },
  }
  // Both are built even if the chart describes neither, so index 1 exists for a series on the
  // second axis. Their order below must stay first, second.
  const firstValues = valueAxis(first, false, isSideways)
  const secondValues = valueAxis(second, true, isSideways)
  return {
    color: [...colors],
    textStyle: { fontFamily },
    animationDuration: 300,
    grid: {
      top: first?.name || second?.name ? 36 : 16,
      left: 8,
      right: isSideways ? 48 : 8,
      bottom: 8,
      outerBoundsMode: 'same',
      // The name of the places stands before the axis, and needs room there.
      outerBoundsContain: chart.placesName ? 'all' : 'axisLabel',
    },
    tooltip: {
      trigger: 'axis',
      confine: true,
      textStyle: { fontFamily, fontSize: 13 },
      axisPointer: { type: 'shadow' },
      // With the `axis` trigger ECharts passes a list of points that share one index, so the first
      // is enough. An element is returned because ECharts would read a string as HTML.
      formatter: (touched) => {
        const [point] = Array.isArray(touched) ? touched : [touched]
        return tipOf(chart, colors, point?.dataIndex ?? 0)
      },
    },
    ...(isSideways
      ? {
          yAxis: places,
          xAxis: [
            { ...firstValues, position: 'top' as const },
            { ...secondValues, position: 'bottom' as const },
          ],
        }
      : { xAxis: places, yAxis: [firstValues, secondValues] }),
    series: chart.series.flatMap((series) => drawnSeries(series, isSideways)),
  }
}
