import { getUserConfig } from '@/foundation/core/commonDataInterface'
import { isRecord } from '@/foundation/core/keyValueStore'

/** Whether quantities are spelled out in the goods' units. They are, unless the user's document says no. */
export async function convertsUnits(): Promise<boolean> {
  try {
    const options = { device: null, ignoreError: true }
    const stored = await getUserConfig('goodsSummaryReport.tableConfig', options)
    if (stored === undefined) return true
    const config: unknown = JSON.parse(stored)
    return isRecord(config) && !!config.unitConversion
  } catch {
    return true
  }
}
