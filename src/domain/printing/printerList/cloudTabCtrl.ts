/*
 * Manages the cloud printers shown for one order type: adding, renaming, removing and enabling
 * them. Renaming and removing share one path that waits for the reply, reloads the lists and
 * reports the result in texts chosen by the caller. Enabling and adding reload the lists
 * themselves.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { type Envelope, StatusCode } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import {
  defineWindow,
  showAlert,
  showConfirm,
  showPrompt,
  toastShow,
  useLoad,
  withSpinner,
} from '@/foundation/platform'
import {
  getCloutPrintList,
  removeCloudPrinter,
  saveCloudPrinter,
  savePrinterStatus,
} from '../cloudApi'
import type { CloudPrinter } from '../types'

const openAddWindow = defineWindow(() => import('./AddCloudPrinter.vue'))

const HELP = [
  '1、单据快捷打印会默认使用全部已连接的打印机打印单据。',
  '2、点击“已启用”列表中的打印机，可以仅使用该打印机打印单据。',
  '3、不同账号的“已启用”列表打印机互不影响，可以共同使用同一台云打印机。',
  '4、打印机停用之后，可在“未启用”中重新连接。',
  '5、被删除的打印机无法恢复，只能再次新增打印机。',
  '6、提示云打印数据发送成功，若云打印机状态异常，10分钟内上线并恢复正常则会继续打印，超过该打印任务自动取消。',
]

/** What is said when the cloud has done it, has refused it, or has not answered. */
type Outcomes = Record<'done' | 'refused' | 'failed', string>

const RENAMING: Outcomes = {
  done: '云打印机名称修改成功！',
  refused: '云打印机名称修改失败！',
  failed: '修改云打印机名称出现错误,请重试！',
}

const REMOVING: Outcomes = {
  done: '云打印机删除成功！',
  refused: '云打印机删除失败！',
  failed: '云打印机删除失败,请重试！',
}

function askForName({ name, deviceId, checkCode }: CloudPrinter) {
  return showPrompt('修改云打印机名称', {
    message: `原打印机名称:${name}\n制造编号:${deviceId}\n打印机校验码:${checkCode ?? '—'}\n打印机新名称:`,
    placeholder: '请输入打印机新名称',
    maxlength: 30,
    buttons: ['取消', '确认'],
    // Returning undefined accepts the name; a text keeps it from being accepted.
    check: (text) => (text ? undefined : '修改打印机名称失败,新名称不能为空！'),
  })
}

export function useCloudTab(orderType: number) {
  const lists = useLoad(() =>
    getCloutPrintList(orderType).catch((error: unknown) => {
      // The error is thrown on after the toast, so that useLoad still sees the load as failed.
      toastShow('获取云打印机列表错误')
      throw error
    }),
  )

  /** After any answer the lists show what the cloud now holds. */
  async function change(request: Promise<Sent<Envelope<unknown>>>, texts: Outcomes) {
    // A request that throws becomes undefined, which separates no answer from a refusal.
    const reply = await withSpinner(request).catch(() => undefined)
    if (!reply) return showAlert(texts.failed)
    // Not awaited, so the message appears without waiting for the lists. A refusal reloads too,
    // since the lists may be out of date.
    void lists.reload()
    const isDone = reply.statusCode === StatusCode.success
    // A refusal carries the reply's own reason after the fixed text, or nothing if it has none.
    return showAlert(isDone ? texts.done : texts.refused + (reply.content ?? ''))
  }

  async function rename(printer: CloudPrinter) {
    const name = await askForName(printer)
    if (!name) return
    // The whole printer is sent along with the new name, so its number and check code stay with
    // it.
    await change(saveCloudPrinter({ ...printer, name }), RENAMING)
  }

  async function remove(printer: CloudPrinter) {
    if (!(await showConfirm('确定删除当前打印机？', { danger: true }))) return
    await change(removeCloudPrinter(printer), REMOVING)
  }

  // Status 1 enables the printer for this order type and 0 disables it; one without a number is
  // ignored.
  async function updatePrinterStatus({ deviceId }: CloudPrinter, status: 0 | 1) {
    if (!deviceId) return
    const reply = await withSpinner(savePrinterStatus({ deviceId, status, orderType }))
    if (reply.statusCode === StatusCode.success) await lists.reload()
  }

  async function add() {
    await openAddWindow({ orderType })
    // Reloads without asking whether a printer was added.
    await lists.reload()
  }

  return {
    lists,
    mayRemove: getUserAccResource('cloudPrinterUnbinding'),
    add,
    rename,
    remove,
    updatePrinterStatus,
    showHelp: () => showAlert(HELP.join('\n'), { title: '云打印说明', button: '我知道了' }),
  }
}
