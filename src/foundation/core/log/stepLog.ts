import { device } from '../device'
import { isDevelopment } from '../serverConfig'
import { setAliLog } from './usageLog'

export type StepLog = (hintText: string, params?: object) => void

const textOf = (value: unknown) =>
  typeof value === 'object' ? JSON.stringify(value) : String(value ?? '')

/** Numbers the steps of one visit of an editor, so that support can replay it. Only phones log. */
export function createStepLog(visitKey: string): StepLog {
  let stepCount = 0
  return (hintText, params = {}) => {
    if (!device.isPhone || isDevelopment()) return
    const pairs = Object.entries(params).map(([name, value]) => `${name}=${textOf(value)}`)
    const message = (hintText && `${hintText}:`) + pairs.join(';')
    setAliLog(visitKey, message, { stepCount: ++stepCount })
  }
}
