import type { Right } from '@/foundation/core/constants/rights'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { checkRight, goByName } from '@/foundation/platform'

/** Where a floating button leads. */
export interface FloatingTarget {
  menuObj: { state: string; authority?: Right }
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
  if (!isIgnoreAcc && !checkRight(menuObj.authority, { toast: `${RIGHT_REFUSED}!` })) return
  setAliLog(menuObj.state, `touch_move_button_${target.type}_${target.state}`)
  await (run ? run() : goByName(menuObj.state, target.params))
}
