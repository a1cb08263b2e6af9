import { isRequestFailure } from '@/foundation/core/http'
import { type Moves, showConfirm } from '@/foundation/platform'

interface Leaving extends Pick<Moves, 'back'> {
  /** What was saved, such as "销售单 XS01 ". */
  name?: string
  /** Tells whether the next screen is there. */
  showNext: () => Promise<boolean>
  beforeRetry?: () => Promise<unknown>
}

/**
 * Leads on from an editor whose document is booked, and tells whether the next screen is there. When
 * the line has just broken, that screen cannot load. The editor is then closed all the same: it would
 * look as if nothing were saved, and take changes that nobody saves.
 */
export async function leaveSaved({ name = '单据', ...leaving }: Leaving): Promise<boolean> {
  try {
    return await leaving.showNext()
  } catch (error) {
    if (!isRequestFailure(error)) throw error
  }
  const message = `${name}已保存成功，无需重新录入。网络恢复后可查看。`
  if (!(await showConfirm(message, { buttons: ['返回', '查看'] }))) {
    await leaving.back()
    return false
  }
  await leaving.beforeRetry?.()
  return leaveSaved({ name, ...leaving })
}
