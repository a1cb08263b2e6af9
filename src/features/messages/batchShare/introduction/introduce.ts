import { tip } from '@/foundation/core/remembered'
import { setLog } from '@/foundation/core/log'
import { currentState, defineWindow, go } from '@/foundation/platform'

const openIntroduction = defineWindow(() => import('./IntroductionPopup.vue'))

const HOSTS = {
  goodsListPage: { key: 'goods-list', text: '商品列表' },
  wechatSelfOrderPage: { key: 'batch-push-list', text: '批量推款' },
}

const isNew = tip('batchShareIntroduction', { for: 'user', closed: 'true' })

/** Each user meets the popup once, wherever that is. Answers whether she wants to try. */
async function introduceOnce(host: keyof typeof HOSTS): Promise<boolean> {
  if (!isNew.value) return false
  isNew.value = false
  const wantsToTry = (await openIntroduction()) ?? false
  const { key, text } = HOSTS[host]
  if (wantsToTry) logExperience(host)
  else setLog(currentState(), `${key}-close-batch-push-modal`, `${text}-点击批量推款弹窗-关闭`)
  return wantsToTry
}

export function logExperience(host: keyof typeof HOSTS): void {
  const { key, text } = HOSTS[host]
  setLog(currentState(), `${key}-click-batch-push-experience`, `${text}-点击批量推款弹窗-立即体验`)
}

/** The introduction page is what she would try, so there the popup only closes. */
export const introduceOnPage = () => introduceOnce('wechatSelfOrderPage')

export async function introduceOverGoodsList(): Promise<boolean> {
  if (!(await introduceOnce('goodsListPage'))) return false
  await go('eventmenu.wechatSelfOrderPageView')
  return true
}
