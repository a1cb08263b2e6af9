import { toastShow } from '@/foundation/platform'

/** Codes that wait for their turn would miss a save, and end with their window. */
export function isStillScanning({ isHandling }: { isHandling: { value: boolean } }): boolean {
  if (isHandling.value) toastShow('正在查找扫到的商品，请稍候')
  return isHandling.value
}
