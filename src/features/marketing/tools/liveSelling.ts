import { showConfirm } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'

/** The back end of the company's own mini program, where its live sales are set up. */
const MINI_PROGRAM_ADMIN = 'https://mp.weixin.qq.com/'

export async function setUpLiveSelling(): Promise<void> {
  const question = '直播卖货需要前往微信小程序后台设置直播'
  if (!(await showConfirm(question, { buttons: ['取消', '前往设置'] }))) return
  await openLink(MINI_PROGRAM_ADMIN)
}
