/*
 * Adds a cloud printer from a typed or scanned number and check code. Both ways end in the same
 * binding step, which saves the printer first and then enables it for the order type; the caller's
 * callback runs once the save has succeeded, even if enabling failed.
 */
import { computed, reactive } from 'vue'
import { scanCode } from '@/foundation/services'
import { StatusCode } from '@/foundation/core/http'
import { showAlert, useSave } from '@/foundation/platform'
import { saveCloudPrinter, savePrinterStatus } from '../cloudApi'

const tell = (message: string) => void showAlert(message, { title: '新增云打印机' })

export function useAddCloudPrinter(orderType: number, onAdded: () => void) {
  const plate = reactive({ deviceId: '', checkCode: '' })
  const { saving, run } = useSave()

  async function bind(deviceId: string, checkCode: string) {
    if (!deviceId) return tell('打印机编号不能为空，请确认后添加！')
    if (!checkCode) return tell('打印机校验码不能为空，请确认后添加！')
    const printer = { name: '云打印机', deviceId, checkCode }
    const reply = await saveCloudPrinter(printer).catch(() => undefined)
    if (!reply) return tell('添加失败,请重试！')
    // An answer can still be a refusal, so its own message is shown.
    if (reply.statusCode !== StatusCode.success) {
      return tell(`添加失败！${reply.object?.statusMsg ?? reply.content ?? ''}`)
    }
    // Should this fail, the printer waits under "未启用".
    await savePrinterStatus({ deviceId, status: 1, orderType }).catch(() => undefined)
    tell('添加成功！\n感谢您使用Tavrel官方云打印机，可以开始打印啦~')
    onAdded()
  }

  const addCloudPrint = () => run(() => bind(plate.deviceId.trim(), plate.checkCode.trim()))

  async function scanAddCloudPrint() {
    const text = await scanCode({ failure: '扫描失败,请重试！' })
    if (text === undefined) return
    // '123-abc' fills both fields; '123' and '1-2-3' are refused.
    const [deviceId, checkCode, ...more] = text.split('-')
    if (checkCode === undefined || more.length > 0) return tell('二维码信息有误，请确认后再添加！')
    // The form is filled first because addCloudPrint reads its values from there.
    Object.assign(plate, { deviceId, checkCode })
    await addCloudPrint()
  }

  const isFilled = computed(() => !!plate.deviceId.trim() && !!plate.checkCode.trim())
  return { plate, isFilled, saving, addCloudPrint, scanAddCloudPrint }
}
