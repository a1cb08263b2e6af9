/*
 * Asks the user to rate the app, either on request through `gotoAppStore` or unprompted through
 * `askForRatingOnce`. Both end in `askForRating`, which opens the store's review page only after a
 * yes.
 */
import { device } from '@/foundation/core/device'
import { tip } from '@/foundation/core/remembered'
import { maker } from '@/foundation/core/maker'
import { showConfirm } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { appInstallTime } from '@/foundation/session/storageService'

const ASK_AFTER_SECONDS = 48 * 60 * 60

async function askForRating(question: string, yes: string): Promise<void> {
  if (!(await showConfirm(question, { title: '给个好评', buttons: ['忽略', yes] }))) return
  await openLink(`itms-apps://itunes.apple.com/app/id${maker.appStoreId}?action=write-review`)
}

export const gotoAppStore = () => askForRating('跳转到App Store给我们鼓励吗?', '值得鼓励')

const isRatingDue = tip('goToAppStoreShow', { for: 'device', closed: '1' })

/** On iOS, two days after the installation. */
export async function askForRatingOnce(): Promise<void> {
  const installed = appInstallTime.value
  // The missing install time has to be caught here. Read as a number it would be 0 or NaN, and the
  // age check below stops neither.
  if (device.platform !== 'ios' || !installed || !isRatingDue.value) return
  if (Math.round(Date.now() / 1000) - Number(installed) < ASK_AFTER_SECONDS) return
  // Marked before the question appears, so ignoring it also counts as asked.
  isRatingDue.value = false
  await askForRating('亲，喜欢TavrelCorvio么？给我们打打气，鼓励下吧', '赞一个')
}
