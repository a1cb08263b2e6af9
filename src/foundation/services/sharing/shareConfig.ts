/*
 * Keeps the flag that `send` in share.ts reads on each share; a published document sets it, and
 * the end of a session clears it.
 */
import { onSessionEnd } from '@/foundation/core/appContext'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { device } from '@/foundation/core/device'
import { carriesMakersName, type ShareDocument } from './shareRules'

/** The company's choices for what it shares. */
export const shareConfig = { isWechatShareHasTZInfo: false }
onSessionEnd(() => (shareConfig.isWechatShareHasTZInfo = false))

export async function getWechatShareConfig(cid: number): Promise<void> {
  // A failed request counts as an empty document, which is in no list and has no type, so the flag
  // becomes false.
  const published = await getDmsDocument<ShareDocument>('appWechatShare').catch(() => ({}))
  shareConfig.isWechatShareHasTZInfo = carriesMakersName(published, cid, device.platform)
}
