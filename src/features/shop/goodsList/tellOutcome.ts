import { isRefused } from '@/foundation/core/http'
import { markStale, showAlert, toastShow, withSpinner } from '@/foundation/platform'

const FLASH_SALE_NOTE =
  '如果所选商品包含参与秒杀活动的商品，默认不执行操作，未参与秒杀活动的商品可正常执行操作'

/** At the top it leaves the choices of a low window to be read. */
export const tellFlashSaleNote = (position: 'top' | 'bottom' = 'bottom') =>
  toastShow(FLASH_SALE_NOTE, { position })

/**
 * Answers whether the back end agreed. Its refusal is told with the name of what was tried, and what
 * it says of a success only where that can be a partial one.
 */
export async function succeeds(name: string, request: Promise<string>, tellsContent = false) {
  try {
    const content = await withSpinner(request)
    await showAlert((tellsContent && content) || `${name}成功`)
    return true
  } catch (error) {
    if (!isRefused(error)) {
      // Only the answer may have been lost.
      markStale('shopGoods')
      throw error
    }
    await showAlert(`${name}失败，${error.message}`)
    return false
  }
}
