/*
 * Calls the tip's formatter directly, as a touch at index 1 would, and checks that the second
 * place's name and worded value come out as text and that the name's markup creates no element.
 */
import { expect, it } from 'vitest'
import type { Chart } from './chart'
import { chartOption } from './chartOption'

it('shows the figures of the touched place, with names as plain text', () => {
  const name = '<img src=x onerror=alert(1)>'
  const chart: Chart = {
    places: ['A', name],
    series: [{ name: '毛利', kind: 'bar', values: [1, 2.5], text: (value) => `¥${value}` }],
  }
  const { tooltip } = chartOption(chart, ['red'])
  const formatter = [tooltip].flat()[0]?.formatter as unknown as (touched: object[]) => HTMLElement
  const tip = formatter([{ dataIndex: 1 }])
  expect(tip.textContent).toBe(`${name}毛利: ¥2.5`)
  expect(tip.querySelector('img')).toBeNull()
})
