/*
 * Loads and saves the watermark settings, translating between the server's record and the editor's
 * form in both directions, so that callers deal with the editor's `Watermark` alone.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { toConfig, toWatermark, type Watermark, type WatermarkConfig } from './marks'

const BASE = '/admin/system/watermarkConfig'

export async function getWatermarkConfig(): Promise<Watermark> {
  const path = `${BASE}/getWatermarkConfig.ac`
  return toWatermark(accepted(await diraServices.post<Envelope<WatermarkConfig>>(path)))
}

export async function saveWatermarkConfig(watermark: Watermark): Promise<void> {
  accepted(
    await diraServices.post<Envelope>(
      `${BASE}/saveOrUpdateWatermarkConfig.ac`,
      toConfig(watermark),
    ),
  )
}
