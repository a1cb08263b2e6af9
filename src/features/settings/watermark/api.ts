import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { toConfig, toWatermark, type Watermark, type WatermarkConfig } from './marks'

const BASE = '/admin/system/watermarkConfig'

export async function getWatermarkConfig(): Promise<Watermark> {
  return toWatermark(
    accepted(
      await diraServices.post<Envelope<WatermarkConfig | null>>(`${BASE}/getWatermarkConfig.ac`),
    ),
  )
}

export async function saveWatermarkConfig(watermark: Watermark): Promise<void> {
  accepted(
    await diraServices.post<Envelope>(
      `${BASE}/saveOrUpdateWatermarkConfig.ac`,
      toConfig(watermark),
    ),
  )
}
