import { getUserAccResource, RIGHT_REFUSED } from '@/core/appContext'
import { setAliLog } from '@/core/log'
import { goByName, toastShow } from '@/platform'

/** Where a floating button leads. */
export interface FloatingTarget {
  menuObj: { state: string; authority?: string }
  params?: object
  /** With `state`, what the usage log calls the button. */
  type: string
  state: string
  isIgnoreAcc?: boolean
  /** Runs in place of opening the screen. */
  run?: () => unknown
}

export async function openFloatingTarget(target: FloatingTarget): Promise<void> {
  const { menuObj, isIgnoreAcc, run } = target
  if (!isIgnoreAcc && !getUserAccResource(menuObj.authority)) return toastShow(`${RIGHT_REFUSED}!`)
  setAliLog(menuObj.state, `touch_move_button_${target.type}_${target.state}`)
  await (run ? run() : goByName(menuObj.state, target.params))
}
