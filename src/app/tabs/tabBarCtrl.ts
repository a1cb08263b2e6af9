import { useScreen } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { isBlePrinted } from '@/domain/printing/settings/deviceSettings'
import { openTab, TABS } from './tabs'

/** Time for the printer to take the last bytes. */
const PRINTER_GRACE_MS = 1000

/** A printer serves one phone at a time. Back on a tab the user has finished printing. */
function useReleaseOfPrinter() {
  const screen = useScreen()
  let timer: number | undefined

  function release() {
    isBlePrinted.value = false
    void quietly(pluginProxy.bluetoothPrinter?.close())
  }

  screen.onEnter(() => {
    if (isBlePrinted.value) timer = window.setTimeout(release, PRINTER_GRACE_MS)
  })
  screen.onHide(() => clearTimeout(timer))
}

export function useTabBar() {
  useReleaseOfPrinter()
  // The statistics tab answers to two states.
  return { tabs: TABS, ownState: useScreen().name.replace(/TabNew$/, 'Tab'), openTab }
}
