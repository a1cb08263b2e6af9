import chartBarFilled from '@phosphor-icons/core/fill/chart-bar-fill.svg?raw'
import houseFilled from '@phosphor-icons/core/fill/house-fill.svg?raw'
import parcelFilled from '@phosphor-icons/core/fill/package-fill.svg?raw'
import tagFilled from '@phosphor-icons/core/fill/tag-fill.svg?raw'
import userFilled from '@phosphor-icons/core/fill/user-fill.svg?raw'
import chartBar from '@phosphor-icons/core/regular/chart-bar.svg?raw'
import house from '@phosphor-icons/core/regular/house.svg?raw'
import parcel from '@phosphor-icons/core/regular/package.svg?raw'
import tag from '@phosphor-icons/core/regular/tag.svg?raw'
import user from '@phosphor-icons/core/regular/user.svg?raw'
import { checkRight, currentState, fromHere, goByName, useScreen } from '@/foundation/platform'
import { rightOf } from '@/foundation/platform/screens'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { isBlePrinted } from '@/domain/printing/settings/deviceSettings'

interface Tab {
  state: string
  name: string
  /** Its drawing, and the one that it has while its screen is shown. */
  plain: string
  filled: string
}

// prettier-ignore
const TABS: readonly Tab[] = [
  { state: 'eventmenu.main', name: '首页', plain: house, filled: houseFilled },
  { state: 'eventmenu.storeTab', name: '商品', plain: parcel, filled: parcelFilled },
  { state: 'eventmenu.salesTab', name: '销售', plain: tag, filled: tagFilled },
  { state: 'eventmenu.statisticsTab', name: '统计', plain: chartBar, filled: chartBarFilled },
  { state: 'eventmenu.mineTab', name: '我的', plain: user, filled: userFilled },
]

/** Every tab lies directly on home, so the back button never walks through the tabs. */
async function openTab({ state }: Tab): Promise<unknown> {
  if (state === currentState() || !checkRight(rightOf(state))) return
  if (state === 'eventmenu.main') return fromHere().home()
  await fromHere().home()
  return goByName(state)
}

/** Time for the printer to take the last bytes. */
const PRINTER_GRACE_MS = 1000

/** A printer serves one phone at a time. Back on a tab the user has finished printing. */
function useReleaseOfPrinter() {
  function release() {
    // The next print may have begun.
    if (!isBlePrinted.value) return
    isBlePrinted.value = false
    void quietly(pluginProxy.bluetoothPrinter?.close())
  }

  useScreen().onEnter(() => {
    if (isBlePrinted.value) setTimeout(release, PRINTER_GRACE_MS)
  })
}

export function useTabBar() {
  useReleaseOfPrinter()
  // The statistics tab answers to two states.
  return { tabs: TABS, ownState: useScreen().name.replace(/TabNew$/, 'Tab'), openTab }
}
