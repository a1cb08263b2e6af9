import type { Right } from '@/foundation/core/constants/rights'
import { setAliLog } from '@/foundation/core/log'
import {
  checkRight,
  findScreen,
  goByName,
  showAlert,
  showConfirm,
  toastShow,
  withSpinner,
} from '@/foundation/platform'
import { configurationLoaded } from './afterLogin'
import { Menu, type MenuEntry, type MenuKey } from './menu'

const COMING_SOON = '该功能即将上线，敬请期待'

/** Opens a state by its name under a right. One that this version lacks is announced instead. */
export async function aForAccResource(right: Right | undefined, state: string, params?: object) {
  if (!checkRight(right)) return false
  if (findScreen(state)) return goByName(state, params)
  toastShow(COMING_SOON, { duration: 'short' })
  return false
}

async function aForAccResourceMenu(entry: MenuEntry) {
  // The company's industry decides which state an entry opens.
  await withSpinner(configurationLoaded())
  return aForAccResource(entry.authority, entry.state, entry.stateParam)
}

const confirmLiveSelling = () =>
  showConfirm('直播卖货需要前往微信小程序后台设置直播', { buttons: ['取消', '前往设置'] })

/** A tap on a function. No entry means that the stored shortcuts come from a newer version. */
export async function onHandleTap(entry?: MenuEntry): Promise<void> {
  if (!entry) return showAlert('该功能已更新，请先到应用市场更新版本，保证更好的使用体验')
  const is = (key: MenuKey) => entry.hashValue === Menu[key].hashValue

  if (is('QUICKSTART'))
    return (await import('@/foundation/services/links/destinations')).goHelpChart()
  if (is('LIVESELLING') && !(await confirmLiveSelling())) return
  if (is('MARKETINGCENTER')) setAliLog('more_cilent_marketing_center_click')
  await aForAccResourceMenu(entry)
}
