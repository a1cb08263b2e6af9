import { toastShow } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'

/** Copies, and tells the user whether it worked. */
export async function copyText(
  text: string,
  doneMessage = '复制成功',
  failedMessage = '复制失败，请重试',
): Promise<boolean> {
  try {
    await pluginProxy.clipboard.copy(text)
    toastShow(doneMessage, { duration: 'short' })
    return true
  } catch {
    toastShow(failedMessage)
    return false
  }
}
