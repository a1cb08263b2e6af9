import { ref } from 'vue'
import { OrderType } from '@/foundation/core/constants/orderType'
import { back, useScreen } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { showMenu } from '@/foundation/widgets'
import { gotoPrintSetting, printPreview } from '../BluetoothPrintService'
import { oncePerJob, printOnBluetooth, printOnCloud } from '../devices/channels'
import { alertUnreachable } from '../devices/connection'
import {
  type Channel,
  isCloudPrint,
  OrderPrintType,
  rememberedPrinter,
} from '../settings/deviceSettings'
import { isExpressSheet, printKindOf } from '../kinds'
import type { ChosenPrinter, CloudPrinter, PrintJob } from '../types'

function describeJob({ orderType, sn, clientRecordDTO, receivers }: PrintJob): string {
  const kindName = OrderType.typeName[orderType] ?? ''
  if (clientRecordDTO) return `${kindName} ${clientRecordDTO.oppositeSideName}`
  if (receivers?.length === 1) return `${kindName} ${receivers[0]?.name}`
  return Array.isArray(sn) ? `${kindName} 共${sn.length}张` : `${kindName} ${sn}`
}

export function useBluetoothPrintList() {
  const screen = useScreen<'eventmenu.bluetoothPrintList'>()
  const { job } = screen.params
  const lastChannel = OrderPrintType[isCloudPrint(job.orderType) ? 'cloudPrint' : 'bluePrint']
  const channel = ref<Channel>(screen.params.checkedOrderPrintType ?? lastChannel)

  const leave = () => screen.isShown.value && back()

  const printOn = (printer: ChosenPrinter) =>
    oncePerJob(job, async () => {
      const outcome = await printOnBluetooth(job, printer)
      if (outcome === 'printed') await leave()
      if (outcome !== 'unreachable') return
      await alertUnreachable()
      await quietly(pluginProxy.bluetoothPrinter?.close())
    })

  const cloudPrintOn = (printer: CloudPrinter) =>
    oncePerJob(job, async () => (await printOnCloud(job, [printer])) && leave())

  const showMore = (tap: Event) =>
    showMenu(tap, [
      {
        text: '打印设置',
        icon: 'setting-o',
        right: 'printTemplate',
        run: () => gotoPrintSetting(job.orderType),
      },
    ])

  return {
    orderType: job.orderType,
    jobText: describeJob(job),
    rememberedId: rememberedPrinter(job.orderType)?.id,
    hasPreview: isExpressSheet(job.orderType) || !!printKindOf(job.orderType)?.loadDocument,
    channel,
    printOn,
    cloudPrintOn,
    showMore,
    preview: () => printPreview(job),
  }
}
