import { setAliLog } from '@/core/log'
import { ServerConfig } from '@/core/serverConfig'
import { device } from '@/core/device'

export type StepLog = (hint: string, params?: Record<string, unknown>) => void

/** The numbered steps of one visit to the editor, by which support can follow a complaint. */
export function startStepLog(): StepLog {
  const goodEditLogKey = `goodEdit_${Date.now()}`
  let goodStepCount = 0
  return (hint, params = {}) => {
    if (!device.isPhone || ServerConfig.currentServer.includes('dev')) return
    const pairs = Object.entries(params).map(([key, value]) => `${key}=${String(value)}`)
    setAliLog(goodEditLogKey, `${hint}:${pairs.join(';')}`, { stepCount: ++goodStepCount })
  }
}
