import { device } from '@/foundation/core/device'
import { localStore } from '@/foundation/core/keyValueStore'
import { maker } from '@/foundation/core/maker'
import { showConfirm } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'

const ASK_AFTER_SECONDS = 48 * 60 * 60

async function askForRating(question: string, yes: string): Promise<void> {
  if (!(await showConfirm(question, { title: '给个好评', buttons: ['忽略', yes] }))) return
  await openLink(`itms-apps://itunes.apple.com/app/id${maker.appStoreId}?action=write-review`)
}

export const gotoAppStore = () => askForRating('跳转到App Store给我们鼓励吗?', '值得鼓励')

/** On iOS, two days after the installation. */
export async function askForRatingOnce(): Promise<void> {
  const installed = localStore.get('appInstallTime')
  if (device.platform !== 'ios' || !installed || localStore.get('goToAppStoreShow')) return
  if (Math.round(Date.now() / 1000) - Number(installed) < ASK_AFTER_SECONDS) return
  localStore.set('goToAppStoreShow', '1')
  await askForRating('亲，喜欢TavrelCorvio么？给我们打打气，鼓励下吧', '赞一个')
}
