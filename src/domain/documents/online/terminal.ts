/*
 * Runs jobs on the POS machine through the `posPayment` plugin and tells the user how they ended.
 * `runOnTerminal` turns a missing plugin, a cancelled job and a `PluginError` into an `Outcome`,
 * and `tell` turns that outcome into a toast or an alert. Reprinting, settling and managing are
 * built from these two.
 */
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert, toastShow } from '@/foundation/platform'
import {
  PluginError,
  pluginProxy,
  type PosAnswer,
  type PosRequest,
  whilePatient,
} from '@/foundation/plugins'
import { isPosDevice } from '@/foundation/plugins/deviceFacts'
import { POS_CHANNEL, POS_JOBS, type PosJob } from '@/foundation/plugins/posTerminal'

const APP_ID = 'com.tavrel.corvio'
const NO_TERMINAL = '请在智能POS机上进行操作'

export const isOnTerminal = () => isPosDevice(ServerConfig.commonConfig.posDevice)
/** This family reads a client's pay code itself. */
export const isBoxTerminal = () => ServerConfig.androidChannel === POS_CHANNEL.box
const isFuyou = () => ServerConfig.androidChannel === POS_CHANNEL.fuyou

type Outcome = PosAnswer & { isDone: boolean; reason: string }

/** Has the terminal do a job. Its failure is an outcome like any other, with a reason to show. */
export async function runOnTerminal(
  job: PosJob,
  fields: Omit<PosRequest, 'type_code'> = {},
): Promise<Outcome> {
  const { posPayment } = pluginProxy
  // A job may have no code for this family of machine. It then ends as if there were no terminal,
  // before the plugin is called.
  const type_code = POS_JOBS[job][isFuyou() ? 'fuyou' : 'other']
  if (!posPayment || !type_code) return { isDone: false, reason: NO_TERMINAL }
  try {
    const answer = await (isFuyou()
      ? posPayment.payActionForFuyou({ type_code, ...fields })
      : posPayment.payAction({ appid: APP_ID, type_code, ...fields }))
    // Only `cancelled` makes an answer a failure, so an empty answer counts as done too.
    return { ...answer, isDone: !answer?.cancelled, reason: answer?.cancelled ? '交易已取消' : '' }
  } catch (error) {
    // Anything but a plugin failure goes on to the caller, so a programming error is not shown as
    // a terminal's failure.
    if (!(error instanceof PluginError)) throw error
    return { isDone: false, reason: error.message || 'POS机操作失败' }
  }
}

function tell(running: Promise<Outcome>, failure: string, success?: string): Promise<void> {
  const telling = running.then(({ isDone, cancelled, reason }) => {
    if (isDone && success) toastShow(success)
    // A cancelled job ends without a message. A missing terminal carries no `cancelled`, so it is
    // alerted.
    if (!isDone && !cancelled) return showAlert(reason, { title: failure, button: '确认' })
  })
  return whilePatient(telling)
}

export async function reprintOnTerminal(receipt: {
  tradeSn?: string | null
  thirdTradeSn?: string | null
  remark?: string | null
}): Promise<void> {
  if (!pluginProxy.posPayment) return toastShow(NO_TERMINAL)
  const fields = {
    order_no: receipt.tradeSn ?? '',
    ...(isFuyou() ? { traceNo: receipt.thirdTradeSn ?? '' } : { amount: 0 }),
    print_info: '',
    remark: receipt.remark ?? '',
  }
  await tell(runOnTerminal('reprint', fields), '打印失败', '打印成功')
}

/**
 * Settling and managing do nothing, and say nothing, on other machines or without the plugin.
 */
const canManage = () => isFuyou() && pluginProxy.posPayment !== undefined

export async function settleTerminal(): Promise<void> {
  if (canManage()) await tell(runOnTerminal('settle'), '结算失败', '结算成功')
}

export async function manageTerminal(): Promise<void> {
  if (canManage()) await tell(runOnTerminal('manage'), '进入POS机系统管理失败')
}
