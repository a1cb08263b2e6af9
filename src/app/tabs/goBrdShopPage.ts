import { getUserAccResource } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { currentState, findScreen } from '@/foundation/platform'
import { aForAccResource } from '@/foundation/session/functionTaps'
import type { MenuEntry } from '@/foundation/session/menu'

/** The tap of a figure that leads into the micro-shop. None while this version lacks the screen. */
export function goBrdShopPage({ state, authority }: MenuEntry, orderStatus: number | '' = '') {
  if (!findScreen(state)) return undefined
  return () => {
    const outcome = getUserAccResource(authority) ? '' : '_noAcc'
    setAliLog(currentState() ?? '', `brd_${state}_index${outcome}`)
    return aForAccResource(authority, state, { orderStatus })
  }
}
