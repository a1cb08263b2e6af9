import { BarChart, LineChart } from 'echarts/charts'
import { GridComponent, TooltipComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'
import type { Chart } from './chart'
import { chartOption } from './chartOption'

use([BarChart, LineChart, GridComponent, TooltipComponent, CanvasRenderer])

/** Loaded with the first chart, as the drawing library is large. */
export function drawChart(element: HTMLElement, chart: Chart, colors: readonly string[]) {
  const drawing = init(element)
  const { fontFamily } = getComputedStyle(element)
  const draw = (next: Chart) =>
    drawing.setOption(chartOption(next, colors, fontFamily), { notMerge: true })
  draw(chart)
  // A hidden screen has no size, and keeps its drawing.
  const observer = new ResizeObserver(() => element.offsetWidth && drawing.resize())
  observer.observe(element)
  return {
    draw,
    remove() {
      observer.disconnect()
      drawing.dispose()
    },
  }
}
