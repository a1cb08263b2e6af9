import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert } from '@/foundation/platform'

/** The shop's front is arranged in the console for computers. */
export const goShopImageEdit = () =>
  showAlert(
    `店面设置已经升级为全新的店铺装修功能，请前往电脑端${ServerConfig.officialWebsite}设置店铺样式，电脑端操作更便捷~`,
    { title: '提示', button: '知道了' },
  )
