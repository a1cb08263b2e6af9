import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { go, toastShow } from '@/foundation/platform'

/** Where the company buys text messages. */
export async function offerSmsPackages(): Promise<void> {
  if (!AppContext.isShowSmartSms) return toastShow('短信可用条数不能为0')
  const page = 'paymentservice/buySmsPackageMobile.ac?applyServiceType=17'
  const currentUrl = `${ServerConfig.mgrServer.replace(/\/$/, '')}/${page}`
  await go('eventmenu.commonIFrame', { title: '短信套餐购买', currentUrl })
}
