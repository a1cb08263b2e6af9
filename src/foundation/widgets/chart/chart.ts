/** What a chart shows, as data. `ChartView` draws it. */
export interface Chart {
  /** The places on the axis, in their order. Two may have the same text. */
  places: string[]
  /** They run down the side, the first at the top. */
  isSideways?: boolean
  /** What the places are, such as "时间". */
  placesName?: string
  series: ChartSeries[]
  /** The value axes: the second stands at the right, or below a sideways chart. */
  axes?: [ChartAxis?, ChartAxis?]
  /** The head of the tip that a touched place shows; usually the place itself. */
  tipTitle?: (place: string) => string
}

export interface ChartSeries {
  name: string
  kind: 'bar' | 'line'
  values: number[]
  /** Where it is not given, the series take the colours of the reports, in their order. */
  color?: string
  usesSecondAxis?: boolean
  /** It stands on top of the series before it that are stacked as well. */
  isStacked?: boolean
  isSmooth?: boolean
  /** The area below the line is filled. */
  isFilled?: boolean
  /** A value in words, in the tip and beside the drawing. */
  text?: (value: number) => string
  /** Writes each value at its bar or point: behind its end, or inside at its start. */
  writesValues?: 'end' | 'inside'
}

export interface ChartAxis {
  name?: string
  label?: (value: number) => string
  /** About so many parts. */
  parts?: number
  /** It spans from the smallest value to the largest, where others begin at 0. */
  isTight?: boolean
}

/** One value in words. A series may be shorter than the chart. */
export function valueText({ values, text = String }: ChartSeries, place: number): string {
  const value = values[place]
  return value === undefined ? '-' : text(value)
}
