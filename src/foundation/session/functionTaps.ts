import type { Right } from '@/foundation/core/constants/rights'
import { checkRight, goByName, showAlert } from '@/foundation/platform'
import type { AppFunction } from './menu'

/** Opens a state by its name under a right. */
export const aForAccResource = async (right: Right | undefined, state: string, params?: object) =>
  checkRight(right) && goByName(state, params)

/** A tap on a function. None means that the stored shortcuts come from a newer version. */
export async function onHandleTap(tapped?: AppFunction): Promise<unknown> {
  if (!tapped) return showAlert('该功能已更新，请先到应用市场更新版本，保证更好的使用体验')
  const { authority, open, state = '', stateParam } = tapped
  return open ? open() : aForAccResource(authority, state, stateParam)
}
