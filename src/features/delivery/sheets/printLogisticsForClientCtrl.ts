/*
 * Prints a sheet for one client without a sales document. Choosing a client builds the receiver
 * from the client's record, and `print` passes it on with the remark typed here. The sheet
 * settings come from the template for this order type; they are read on opening, again on
 * returning to this screen, and through the function handed to the print.
 */
import { ref, shallowRef } from 'vue'
import { getTemplate } from '@/domain/printing/api'
import { goBluetoothPrintList, gotoPrintSetting } from '@/domain/printing/BluetoothPrintService'
import { type SheetSettings, sheetSettingsOf } from '@/domain/printing/parcels/sheetGrid'
import { getClient } from '@/features/clients/api'
import { pickClient } from '@/features/clients/pickers/clients'
import { OrderType } from '@/foundation/core/constants/orderType'
import { failingWith } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import { toastHint, useLoad, useScreen, withSpinner } from '@/foundation/platform'
import { clientAddress } from './receivers'
import { getSheetColumns } from './sheetApi'

const orderType = OrderType.logisticsOrder
const lastPrintType = remembered('printType', { for: 'device' })

/** Without a template all columns print, and a sheet that lacked them would lack the remark. */
async function readSettings(): Promise<SheetSettings> {
  // Read past the cache, so that changes made in the print settings count on return.
  const template = await getTemplate(orderType, { isCached: false })
  const settings = sheetSettingsOf(template)
  if (!template) return { ...settings, checkColumns: await getSheetColumns() }
  // The print type remembered on this device comes first; if there is none, the template's stays.
  return { ...settings, printType: lastPrintType.value || settings.printType }
}

const getConfigData = () => readSettings().catch(failingWith('获取数据过程中出错！'))

export function usePrintLogisticsForClient() {
  const settings = useLoad(getConfigData)
  useScreen().onReturn(settings.reload)

  const receiver = shallowRef<{ id: number; name: string; phone: string; address: string }>()
  const remark = ref('')

  async function chooseClient() {
    const chosen = await pickClient({ type: 'sale', selectedId: receiver.value?.id })
    // Leaving the picker without a choice keeps the receiver that was there.
    if (!chosen) return
    const client = await withSpinner(getClient(chosen.val))
    const { id, clientName: name } = client
    const phone = shownNumber(client.cellphone)
    // Until the areas are there, a print would still go to the client before.
    receiver.value = { id, name, phone, address: await withSpinner(clientAddress(client)) }
  }

  function print() {
    if (!receiver.value) return toastHint('请先选择客户')
    const receivers = [{ ...receiver.value, remark: remark.value }]
    // There are no document numbers to look up, so the receiver itself goes along. The settings go
    // as a function, so they can be read when they are needed.
    return goBluetoothPrintList({ orderType, sn: [], receivers, sheetSettings: getConfigData })
  }

  return {
    settings,
    receiver,
    remark,
    chooseClient,
    print,
    editSheet: () => gotoPrintSetting(orderType),
  }
}
