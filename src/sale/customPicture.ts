import { isSwitchedOn } from '@/core/commonDataInterface'
import { ServerConfig } from '@/core/serverConfig'
import { defineWindow } from '@/platform'
import type { MenuItem } from '@/widgets'

const openSaleShowCustomPicture = defineWindow(() => import('./parts/CustomPictureWindow.vue'))

/** The menu's way to the company's own picture, where the company has switched that on. */
export function customPictureItem(price?: number): MenuItem | false {
  return (
    isSwitchedOn(ServerConfig.companyConfigData.saleShowCustomPictureEnable) && {
      text: '展示图片',
      icon: 'photo-o',
      run: () => openSaleShowCustomPicture({ price }),
    }
  )
}
