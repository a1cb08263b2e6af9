import { getUserAccResource, RIGHT_REFUSED } from '@/core/appContext'
import { findScreen, goByName, showAlert, toastShow } from '@/platform'
import type { MenuEntry } from './menu'

export const COMING_SOON = '该功能即将上线，敬请期待'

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

export function aForAccResourceMenu({ authority, state, stateParam }: MenuEntry) {
  return aForAccResource(authority, state, stateParam)
}

/** A tap on a function. No entry means that the stored shortcuts come from a newer version. */
export async function onHandleTap(entry?: MenuEntry): Promise<void> {
  if (!entry) return showAlert('该功能已更新，请先到应用市场更新版本，保证更好的使用体验')
  await aForAccResourceMenu(entry)
}
