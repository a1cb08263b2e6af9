/*
 * Backs the screen where a job is sent to a Bluetooth printer, a cloud printer or a remote one.
 * The job comes from the screen parameters and decides the title, the channels on offer and the
 * menu. The three print actions go through oncePerJob with that same job, and the Bluetooth and
 * cloud ones leave the screen only when the outcome is 'printed'. The chosen copies are added to
 * the job at the moment of printing.
 */
import { computed, reactive, ref } from 'vue'
import { sumBy } from '@/foundation/core/numbers/exact'
import { joinFacts } from '@/foundation/core/text/texts'
import { OrderType } from '@/foundation/core/constants/orderType'
import { PrintType } from '@/foundation/core/constants/printType'
import { toastShow, useScreen } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { showMenu } from '@/foundation/widgets'
import { gotoPrintSetting, printPreview } from '../BluetoothPrintService'
import { printOnBluetooth, printOnCloud } from '../devices/channels'
import { alertUnreachable } from '../devices/connection'
import { oncePerJob } from '../devices/underWay'
import {
  type Channel,
  isCloudPrint,
  OrderPrintType,
  rememberChannel,
  rememberedPrinter,
} from '../settings/deviceSettings'
import { isExpressSheet, isPackageLabel, printKindOf } from '../kinds'
import { useQrCodeLabels } from '../labels/qrCodes/useQrCodeLabels'
import { sendPrintHttp } from '../remote/RemotePrintService'
import type { ChosenPrinter, CloudPrinter, PrintJob } from '../types'

/**
 * The order of the checks matters: labels come before anything that needs an order number, and a
 * single receiver is named before falling back to the number. A list of three numbers reads as the
 * kind followed by 共3张.
 */
function describeJob(job: PrintJob): string {
  const { orderType, sn, clientRecordDTO, receivers, goodsLabels, labelArray } = job
  if (labelArray) return `商品二维码 共${labelArray.length}种`
  if (goodsLabels) return `商品标签 共${sumBy(goodsLabels.goodsInfos, (goods) => goods.quantity)}张`
  const kindName = OrderType.typeName[orderType] ?? ''
  if (clientRecordDTO) return `${kindName} ${clientRecordDTO.oppositeSideName}`
  if (receivers?.length === 1) return `${kindName} ${receivers[0]?.name}`
  return Array.isArray(sn) ? `${kindName} 共${sn.length}张` : `${kindName} ${sn}`
}

function titleOf({ orderType, labelArray, goodsLabels }: PrintJob): string {
  if (labelArray) return PrintType.printTypeName[PrintType.printQRCode]
  if (goodsLabels) return PrintType.printTypeName[PrintType.printLabel]
  return isPackageLabel(orderType) ? '贴包单打印' : '选择打印机'
}

export function useBluetoothPrintList() {
  const screen = useScreen<'eventmenu.bluetoothPrintList'>()
  const { job } = screen.params
  const isLabelJob = job.orderType === OrderType.customLabel
  // Undefined unless the job carries QR code labels; later uses rely on that to tell the two cases
  // apart.
  const qrCodes = job.labelArray && useQrCodeLabels()
  const printRun = reactive({ copies: 1 })
  const remoteCopies = ref(1)

  // The cloud prints by number, and knows nothing of what the job has in hand.
  const hasCloud = !qrCodes && !job.receivers
  // An offer that does not apply is false or undefined, and the flatMap drops it.
  const channels = [
    { value: OrderPrintType.bluePrint, text: '蓝牙打印' },
    hasCloud && { value: OrderPrintType.cloudPrint, text: '云打印' },
    printKindOf(job.orderType)?.remotePrintRight && {
      value: OrderPrintType.remotePrint,
      text: '远程打印',
    },
  ].flatMap((offer) => offer || [])
  // A remembered cloud choice counts only if this job can go to the cloud; otherwise the screen
  // would open on a channel it does not offer.
  const wasOnCloud = hasCloud && isCloudPrint(job.orderType)
  const lastChannel = OrderPrintType[wasOnCloud ? 'cloudPrint' : 'bluePrint']
  // A channel named by the opening screen wins over the remembered one.
  const channel = ref<Channel>(screen.params.checkedOrderPrintType ?? lastChannel)

  // Printing may finish after the user has moved on, and going back then would close a different
  // screen.
  const leave = () => screen.isShown.value && screen.back()

  const printOn = (printer: ChosenPrinter) =>
    oncePerJob(job, async () => {
      const outcome = await printOnBluetooth(
        { ...job, ...printRun, qrCodeSetting: await qrCodes?.setting() },
        printer,
      )
      if (outcome === 'printed') await leave()
      // Only an unreachable printer leads on to the alert and to closing the connection; other
      // outcomes leave the user here to try again.
      if (outcome !== 'unreachable') return
      await alertUnreachable()
      void quietly(pluginProxy.bluetoothPrinter?.close())
    })

  const cloudPrintOn = (printer: CloudPrinter) =>
    oncePerJob(job, async () => {
      // Remembered before sending, so the choice is kept even when this print does not succeed.
      rememberChannel(job.orderType, OrderPrintType.cloudPrint)
      const outcome = await printOnCloud({ ...job, ...printRun }, [printer])
      if (outcome === 'printed') await leave()
    })

  // Sends one order number with its own copy count, separate from the one the other two channels
  // use; a job with a list of numbers gets a toast instead.
  const remotePrintOrderData = () =>
    oncePerJob(job, async () =>
      Array.isArray(job.sn)
        ? toastShow('亲~，批量打印暂时只支持蓝牙打印！')
        : sendPrintHttp(job.orderType, job.sn, remoteCopies.value),
    )

  const showMore = (tap: Event) =>
    showMenu(tap, [
      {
        text: '打印设置',
        icon: 'setting-o',
        right: qrCodes ? undefined : 'printTemplate',
        run: qrCodes?.edit ?? (() => gotoPrintSetting(job.orderType, printRun)),
      },
    ])

  return {
    orderType: job.orderType,
    title: titleOf(job),
    jobText: computed(() =>
      joinFacts(describeJob(job), printRun.copies > 1 && `${printRun.copies}份`),
    ),
    isLabelJob,
    hasMore: !job.goodsLabels,
    channels,
    remoteCopies,
    remotePrintOrderData,
    rememberedId: rememberedPrinter(job.orderType)?.id,
    hasPreview: isExpressSheet(job.orderType) || !!printKindOf(job.orderType)?.loadDocument,
    channel,
    printOn,
    cloudPrintOn,
    showMore,
    preview: () => printPreview(job),
  }
}
