import type { Page } from '@playwright/test'
import { test } from '../../../e2e/support/test'

/** Milliseconds of one frame at 60 a second. */
export const FRAME = 16.7

/** Prints the measure under its test's title, and fails the run when it is above its limit. */
export function report({ ratio, atMost, what }: { ratio: number; atMost: number; what: string }) {
  console.log([test.info().title, ratio.toFixed(2), `${what}; at most ${atMost}`].join('\t'))
  if (!(ratio <= atMost)) throw new Error(`${ratio.toFixed(2)} is above the limit of ${atMost}`)
}

/** From here on the page computes like a cheap phone, four times slower than this machine. */
export async function slowDown(page: Page): Promise<void> {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

export function percentile(values: number[], share: number): number {
  const sorted = [...values].sort((a, b) => a - b)
  return sorted[Math.ceil(sorted.length * share) - 1] ?? NaN
}

const median = (values: number[]) => percentile(values, 0.5)

type Sample = (round: number) => Promise<number>

/**
 * The median of each sample, after one round that warms up. The samples take turns, so that a busy
 * moment of the machine weighs on both sides of a ratio.
 */
export async function medians<Name extends string>(samples: Record<Name, Sample>, rounds = 21) {
  const series = Object.entries<Sample>(samples).map(([name, take]) => {
    return { name, take, values: new Array<number>() }
  })
  for (let round = 0; round <= rounds; round++) {
    for (const { take, values } of series) values.push(await take(round))
  }
  const results = series.map(({ name, values }) => [name, median(values.slice(1))])
  return Object.fromEntries(results) as Record<Name, number>
}

/** Bytes of the script heap that outlive a garbage collection. */
export async function heapSize(page: Page): Promise<number> {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('HeapProfiler.collectGarbage')
  await devTools.send('HeapProfiler.collectGarbage')
  return (await devTools.send('Runtime.getHeapUsage')).usedSize
}
