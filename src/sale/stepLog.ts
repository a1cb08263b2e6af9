import { device } from '@/core/device'
import { setAliLog } from '@/core/log'
import { isDevelopment } from '@/core/serverConfig'

export type StepLog = (hintText: string, params?: object) => void

/** Numbers the steps of one visit of an editor, so that support can replay it. Only phones log. */
export function createStepLog(): StepLog {
  const visitKey = `sale_edit_${Date.now()}`
  let stepCount = 0
  return (hintText, params = {}) => {
    if (!device.isPhone || isDevelopment()) return
    const pairs = Object.entries(params).map(([name, value]) => `${name}=${String(value)}`)
    setAliLog(visitKey, `${hintText}:${pairs.join(';')}`, { stepCount: ++stepCount })
  }
}
