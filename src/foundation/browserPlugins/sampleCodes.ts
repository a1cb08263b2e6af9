import { isRecord } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'

export interface SampleCode {
  label: string
  code: string
}

const isSample = (value: unknown): value is SampleCode =>
  isRecord(value) && typeof value.label === 'string' && typeof value.code === 'string'

/** Only the stand-in has samples. Any other answer means none, and nobody is told or logs it. */
export async function getSampleCodes(): Promise<SampleCode[]> {
  try {
    const reply = await fetch(`${ServerConfig.currentServer}/sampleCodes`, { credentials: 'omit' })
    const samples: unknown = await reply.json()
    return Array.isArray(samples) ? samples.filter(isSample) : []
  } catch {
    return []
  }
}
