import { getUserAccResource, RIGHT_REFUSED } from '@/core/appContext'
import { setAliLog } from '@/core/log'
import { findScreen, goByName, showAlert, showConfirm, toastShow, withSpinner } from '@/platform'
import { configurationLoaded } from '../session/afterLogin'
import { openHelpDocument } from './links'
import { Menu, type MenuEntry, type MenuKey } from './menu'

const COMING_SOON = '该功能即将上线，敬请期待'

/** Tells whether the user holds the right, and tells her when she does not. */
export function checkRight(right?: string): boolean {
  const isHeld = getUserAccResource(right)
  if (!isHeld) void showAlert(RIGHT_REFUSED)
  return isHeld
}

/** Opens a state by its name under a right. One that this version lacks is announced instead. */
export async function aForAccResource(right: string | undefined, state: string, params?: object) {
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

  if (is('QUICKSTART')) return openHelpDocument('HELP_TAVREL_USER_HELP')
  if (is('LIVESELLING') && !(await confirmLiveSelling())) return
  if (is('MARKETINGCENTER')) setAliLog('more_cilent_marketing_center_click')
  await aForAccResourceMenu(entry)
}
