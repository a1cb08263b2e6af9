import { AppContext } from '@/foundation/core/appContext'
import { isOwnServer } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { fromHere } from '@/foundation/platform'
import { handleOpenMiniProgram } from '../sharing/wechat'
import { gotoAppFunc, openTarget } from './targets'

/** What a framed page asks with. Its `actionCallMethod` is never looked at. */
export interface FrameRequest {
  object: Record<string, unknown>
  /** A member of `object`, or the empty text when it is no text. */
  text(name: string): string
  answer(message: object): void
}

/** By `actionType`. */
export type FrameActions = Record<string, (request: FrameRequest) => unknown>

/** The headers outlive a sign-out, but are nobody's to hand on then. */
const session = () => (AppContext.isSignedIn ? { ...ServerConfig.headerConfig } : {})

const PROTOCOL: FrameActions = {
  FETCH_LOGIN_DATA: ({ answer }) => answer({ actionType: 'SEND_LOGIN_DATA', ...session() }),
  getAppVersion: ({ answer }) =>
    answer({
      actionType: 'returnAppVersion',
      appVersion: ServerConfig.innerAppVersion,
      headerConfig: session(),
    }),
  goState: ({ object, text }) =>
    object.goBack === true ? fromHere().back() : gotoAppFunc(text('state')),
  openInApp: ({ text }) => openTarget({ kind: 'inApp', url: text('url') }),
  openMiniProgram: ({ text }) =>
    handleOpenMiniProgram({ userName: text('userName'), path: text('path') }),
}

/**
 * Hears the host's own frame, and only while that shows a page of one of our servers: the user may
 * have followed a link in it to anywhere. `own` are actions that only this host knows.
 */
export async function handleMessage(
  { data, source, origin }: MessageEvent<unknown>,
  frame: Window | null | undefined,
  own: FrameActions = {},
): Promise<void> {
  if (!frame || source !== frame || !isOwnServer(origin)) return
  if (!isRecord(data) || AppContext.isLocked) return
  const object = isRecord(data.object) ? data.object : {}
  const action = new Map(Object.entries({ ...PROTOCOL, ...own })).get(String(data.actionType))
  await action?.({
    object,
    text: (name) => (typeof object[name] === 'string' ? object[name] : ''),
    answer: (message) => frame.postMessage(message, origin),
  })
}
