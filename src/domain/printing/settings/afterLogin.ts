import { loadPrintConfigs } from './printConfigs'
import { loadUserQrcodes } from './qrCodeStore'

/** What the first print of the day would otherwise wait for. */
export async function loadPrintSettings(): Promise<void> {
  await Promise.all([loadPrintConfigs(), loadUserQrcodes()])
}
