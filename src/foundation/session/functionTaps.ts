import type { Right } from '@/foundation/core/constants/rights'
import { setAliLog } from '@/foundation/core/log'
import { checkRight, goByName, showAlert, showConfirm, withSpinner } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { configurationLoaded } from './afterLogin'
import { Menu, type MenuEntry, type MenuKey } from './menu'

/** The back end of the company's own mini program, where its live sales are set up. */
const MINI_PROGRAM_ADMIN = 'https://mp.weixin.qq.com/'

/** Opens a state by its name under a right. */
export const aForAccResource = async (right: Right | undefined, state: string, params?: object) =>
  checkRight(right) && goByName(state, params)

async function aForAccResourceMenu(entry: MenuEntry) {
  // The company's industry decides which state an entry opens.
  await withSpinner(configurationLoaded())
  return aForAccResource(entry.authority, entry.state, entry.stateParam)
}

async function setUpLiveSelling(): Promise<void> {
  const question = '直播卖货需要前往微信小程序后台设置直播'
  if (!(await showConfirm(question, { buttons: ['取消', '前往设置'] }))) return
  await openLink(MINI_PROGRAM_ADMIN)
}

/** A tap on a function. No entry means that the stored shortcuts come from a newer version. */
export async function onHandleTap(entry?: MenuEntry): Promise<void> {
  if (!entry) return showAlert('该功能已更新，请先到应用市场更新版本，保证更好的使用体验')
  const is = (key: MenuKey) => entry.hashValue === Menu[key].hashValue

  if (is('QUICKSTART'))
    return (await import('@/foundation/services/links/destinations')).goHelpChart()
  if (is('LIVESELLING')) return setUpLiveSelling()
  if (is('MARKETINGCENTER')) setAliLog('more_cilent_marketing_center_click')
  await aForAccResourceMenu(entry)
}
