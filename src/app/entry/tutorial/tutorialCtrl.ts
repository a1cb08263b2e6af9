/*
 * Runs the introductory slides and leaves them for the app itself. The slider reports each change
 * to slideHasChanged, which marks the last slide and, on Android, starts a timer that calls
 * gotoMain as a tap would. The one autoAdvance handle is cleared at every change, on leaving and
 * on disposal, so no more than one timer is pending.
 */
import { onScopeDispose, ref } from 'vue'
import { device } from '@/foundation/core/device'
import { setLog } from '@/foundation/core/log'
import { currentState, useSave, useScreen } from '@/foundation/platform'
import { startApp } from '@/foundation/session/signIn'
import { setStatusBarColor } from '@/foundation/plugins/statusBar'
import figures from './pictures/figures.svg'
import money from './pictures/money.svg'
import order from './pictures/order.svg'
import receipt from './pictures/receipt.svg'
import stock from './pictures/stock.svg'

const slides = [
  { picture: order, title: '几秒开好一张单', text: '扫码或点选商品，价格和折扣自动算好' },
  { picture: stock, title: '库存随时心里有数', text: '多规格、多单位、多仓库，一查便知' },
  { picture: money, title: '每笔往来清清楚楚', text: '收了多少、还欠多少，对账不用翻本子' },
  { picture: receipt, title: '小票标签随手打', text: '连上蓝牙打印机，开完单就能出票' },
  { picture: figures, title: '生意好坏一眼看清', text: '销量和利润，走到哪里都能看' },
]

const AUTO_ADVANCE_MS = 2000

export function useTutorial() {
  useScreen().onEnter(() => setStatusBarColor('#fff'))

  const { saving: isLeaving, run } = useSave()
  const isLast = ref(false)
  let autoAdvance: ReturnType<typeof setTimeout> | undefined
  // Without this, a timer still running when the screen goes away would start the app a second
  // time.
  onScopeDispose(() => clearTimeout(autoAdvance))

  const gotoMain = () =>
    run(() => {
      // A tap on the last slide must also stop the pending automatic start.
      clearTimeout(autoAdvance)
      setLog(currentState(), 'Onboarding', { action_type: 'Onboarding' })
      return startApp()
    })

  function slideHasChanged(index: number) {
    // With five slides, index 4 is the last. Swiping back from it resets the mark and cancels the
    // timer below.
    isLast.value = index === slides.length - 1
    clearTimeout(autoAdvance)
    if (isLast.value && device.platform === 'android') {
      autoAdvance = setTimeout(gotoMain, AUTO_ADVANCE_MS)
    }
  }

  return { slides, isLast, isLeaving, gotoMain, slideHasChanged }
}
