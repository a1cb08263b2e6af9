/*
 * Estimates how long a printer stays busy after it has accepted commands. The wait for one copy
 * adds up a base time, a share for the length of the commands and a surcharge for slow paper, and
 * is then multiplied by the number of copies.
 */
import type { PrintInstructions } from '@/foundation/plugins/printData'

interface Pace {
  defaultTimeOut?: number
  /** Characters of commands for each further millisecond. */
  factor?: number
  DMtimeOut?: number
}

export interface BatchPrintConfig {
  isAndroid?: Pace
  isIOS?: Pace
}

const UNCONFIGURED_WAIT = 5000
const DOT_MATRIX_WAIT = 25_000

function waitForOneCopy(
  { cmdContent, paper }: NonNullable<PrintInstructions['object']>,
  platform: string,
  config?: BatchPrintConfig,
): number {
  // This comes before the platform check, so without a config even an unlisted platform waits 5000
  // ms per copy.
  if (!config) return UNCONFIGURED_WAIT
  if (platform !== 'android' && platform !== 'ios') return 0
  const pace = platform === 'android' ? config.isAndroid : config.isIOS
  if (!pace) return UNCONFIGURED_WAIT
  const isSlowPaper = platform === 'ios' && paper?.includes('DM')
  // On iOS with base 2000, factor 2 and DM paper, 100 characters take 2000 + 50 + 25000 = 27050
  // ms. A DMtimeOut of 0 also falls back to 25000, whereas a defaultTimeOut of 0 stands.
  return (
    (pace.defaultTimeOut ?? UNCONFIGURED_WAIT) +
    (pace.factor ? Math.floor((cmdContent?.length ?? 0) / pace.factor) : 0) +
    (isSlowPaper ? pace.DMtimeOut || DOT_MATRIX_WAIT : 0)
  )
}

/** Milliseconds that a printer needs for commands it has accepted, before it can take the next. */
export function getPrintTime(
  { object }: PrintInstructions,
  platform: string,
  config?: BatchPrintConfig,
): number {
  if (!object?.cmdContent) return 0
  // A copy count of 0 or none counts as one copy.
  return waitForOneCopy(object, platform, config) * (object.printCopy || 1)
}
