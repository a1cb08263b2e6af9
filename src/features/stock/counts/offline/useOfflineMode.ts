import { onScopeDispose, ref } from 'vue'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert, showConfirm, withSpinner } from '@/foundation/platform'
import { isPdaDevice } from '@/foundation/plugins/deviceFacts'
import { withProgress } from '@/foundation/services'
import { hasDeviceDatabase } from '@/foundation/core/deviceDatabase'
import { beginLoad, finishLoad } from './goodsStore'

/** Up to so many rows come without a display of progress. */
const SHORT_LOAD = 1000

export const NO_OR_YES = { buttons: ['否', '是'] } as const

/** On a handheld terminal, all goods can be copied to the device, where scans then find them. */
export function useOfflineMode(storehouseId: () => number) {
  const isOn = ref(false)
  let isStopped = false
  const stop = () => void (isStopped = true)
  onScopeDispose(stop)

  async function load(): Promise<string | undefined> {
    const place = storehouseId()
    const first = await withSpinner(beginLoad(place))
    if (typeof first === 'string') return first
    const { total } = first
    const task = { isStopped: () => isStopped }
    if (total <= SHORT_LOAD) return withSpinner(finishLoad(first, place, task))
    return withProgress(
      '正在处理离线数据，请稍候...',
      (show) => {
        const report = (rows: number) =>
          show(rows / total, `正在处理离线数据，请稍候${Math.min(rows, total)}/${total} ...`)
        return finishLoad(first, place, { ...task, report })
      },
      { stop },
    )
  }

  /** `prepare` reads what else must be known before the network goes, and may call it off. */
  async function offer(prepare: () => Promise<unknown>) {
    if (!isPdaDevice(ServerConfig.commonConfig.pdaDevice) || !hasDeviceDatabase()) return
    if (!(await showConfirm('是否进入离线盘点模式?', NO_OR_YES)) || !(await prepare())) return
    const failure = await load()
    isOn.value = !failure
    await showAlert(failure ?? '处理离线数据成功')
  }

  return { isOn, offer }
}
