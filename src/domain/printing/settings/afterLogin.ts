import { isReceivingPrints } from '@/foundation/services/rememberedStates'
import { loadPrintConfigs } from './printConfigs'
import { loadUserQrcodes } from './qrCodeStore'

/** What the first print of the day would otherwise wait for. */
export async function loadPrintSettings(): Promise<void> {
  // What the station of the last user, or of another day, was sent is not for this one to print.
  isReceivingPrints.value = false
  await Promise.all([loadPrintConfigs(), loadUserQrcodes()])
}
