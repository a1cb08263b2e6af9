import { localStore, sessionStore } from '@/foundation/core/keyValueStore'
import { logBackPress } from '@/foundation/core/log'
import { isEX } from '@/foundation/core/serverConfig'
import { toastShow } from '@/foundation/platform'

// Many people try the demonstration account on one device, so it shows a guide once in each run.
const markOf = (name: string) =>
  isEX() ? { store: sessionStore, key: `ex_${name}` } : { store: localStore, key: name }

/** Opens a first-use guide, a window in a `GuideBackdrop`, unless this device has shown it. */
export async function showGuideOnce<Answer>(name: string, open: () => Promise<Answer>) {
  const { store, key } = markOf(name)
  if (store.get(key)) return undefined
  store.set(key, 'true')
  const answer = await open()
  toastShow('更多教程查看首页的【快速入门】')
  logBackPress('showInstructionBackdrop_hide')
  return answer
}

export function rearmGuide(name: string): void {
  const { store, key } = markOf(name)
  store.remove(key)
}
