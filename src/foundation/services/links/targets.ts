import { AppContext } from '@/foundation/core/appContext'
import { setTaoBaoLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { findScreen, fromHere, goByName } from '@/foundation/platform'
import { handleOpenMiniProgram } from '../sharing/wechat'
import { openLink } from './links'
import { FRAME_STATES, screenTarget, type Target } from './targetRules'

const isFrame = (state: string) => FRAME_STATES.some((name) => name === state)

/**
 * Whether a state that was named outside the app may be entered with these parameters. The doors,
 * such as sign-in and the lock, may not. Rights are checked on entering, as for any visit.
 */
export function isLinkable(state: string, params: object = {}): boolean {
  const screen = findScreen(state)
  if (!screen) return false
  if (isFrame(state)) return 'currentUrl' in params && Boolean(params.currentUrl)
  const hasOwnParams = Object.keys(params).some((name) => name !== 'title' && name !== 'currentUrl')
  return state.startsWith('eventmenu.') && !screen.isOpen && (!screen.needsParams || hasOwnParams)
}

/**
 * The one opener of targets. A screen opens over the current one, which keeps what is unsaved in it.
 * `leavingLog` is recorded when the target takes the user out of the app.
 */
export async function openTarget(
  target: Target | undefined,
  leavingLog?: [key: string, label: string],
): Promise<void> {
  if (!target || AppContext.isLocked) return
  if (target.kind === 'miniProgram') {
    await handleOpenMiniProgram({ userName: ServerConfig.publicMiniProgramKey, path: target.path })
  } else if (target.kind !== 'screen') {
    if (target.kind === 'system' && leavingLog) setTaoBaoLog(target.url, ...leavingLog)
    await openLink(target.url, target.kind === 'inApp')
  } else if (target.state === 'eventmenu.main') {
    await fromHere().home()
  } else if (isLinkable(target.state, target.params)) {
    await goByName(target.state, target.params)
  }
}

/** Opens a function of the app that a link names. */
export const gotoAppFunc = (route: string, params?: object, cache = false) =>
  openTarget(screenTarget(route, params, cache))
