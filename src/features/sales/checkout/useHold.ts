import { nextTick } from 'vue'
import { isPayCode } from '@/foundation/core/codes/barcodes'
import { currentState, useScreen } from '@/foundation/platform'
import { deliverCode, type ReadCode, useCodesFirst, useIsOnTop } from '@/foundation/services'
import type { OrderParts } from '../saleEdit/useOrderParts'

/**
 * Holds a basket with all that was scanned before the tap. What is scanned after it is the next client's, and
 * comes back only where nothing was held. `leaveHeld` tells whether the next basket has taken the place.
 */
export function useHold({ lines }: Pick<OrderParts, 'lines'>, leaveHeld: () => Promise<boolean>) {
  const screen = useScreen()
  const { isOnTop } = useIsOnTop()
  const nextCodes: ReadCode[] = []
  let isHolding = false
  useCodesFirst(
    () => isHolding,
    (code, readAt) => nextCodes.push({ code, readAt }),
    () => screen.isOnTop.value,
  )

  return async function hold() {
    if (isHolding) return
    isHolding = true
    const hasLeft = await lines.openAfterCodes(leaveHeld).finally(() => (isHolding = false))
    // Whichever basket is there now is drawn by then: one that a colleague has changed or deleted is opened anew.
    await nextTick()
    // A pay code that comes back was shown for another basket.
    const codes = nextCodes.splice(0).filter(({ code }) => hasLeft || !isPayCode(code))
    const isOpenedAnew = !screen.isAlive() && currentState() === screen.name
    for (const read of codes) {
      if (isOpenedAnew || isOnTop.value) deliverCode(read)
      // Under a notice or another screen they wait until she is back.
      else lines.takeCode(read.code)
    }
  }
}
