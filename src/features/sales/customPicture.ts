import { setting } from '@/domain/company/settings'
import { defineWindow } from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'

export const openSaleShowCustomPicture = defineWindow(
  () => import('./parts/CustomPictureWindow.vue'),
)

/** The menu's way to the company's own picture, where the company has switched that on. */
export function customPictureItem(price?: number): MenuItem | false {
  return (
    setting('saleShowCustomPictureEnable') && {
      text: '展示图片',
      icon: 'photo-o',
      run: () => openSaleShowCustomPicture({ price }),
    }
  )
}
