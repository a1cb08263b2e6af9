/*
 * Gives a document's detail its print actions and the row that tells how often it was printed.
 * Each action takes the same path: the right is checked, the kind prepares, and a job of order
 * type and number goes to the chosen way. Once an event reports a print of this number, the count
 * is asked for again and weighed against the one in the loaded order.
 */
import { computed, ref } from 'vue'
import {
  getOrderPrintCounts,
  goBluetoothPrintList,
  print,
  type PrintJob,
  printPreview,
} from '@/domain/printing/BluetoothPrintService'
import { checkRight, useSave, useScreen } from '@/foundation/platform'
import type { Detail, MenuItem } from '@/foundation/widgets'
import type { ShownDocument } from './useShownDocument'

const WAYS = { print, choosePrinter: goBluetoothPrintList, preview: printPreview }

export type PrintWay = keyof typeof WAYS

/** `prepare` is what the kind does before the job is handed over. */
export function useDocumentPrinting(
  { kind, ordersSn, order }: ShownDocument,
  prepare?: (way: PrintWay) => Promise<void>,
) {
  const screen = useScreen()
  const { saving: isPrinting, run } = useSave()

  // Kept apart, since a load that set out before the print was counted may answer after it.
  const counted = ref<number>()
  // The greater count wins, so a late load with 2 cannot undo a counted 3. With neither known it
  // stays undefined, since Math.max of nothing would give -Infinity.
  const printCounts = computed(() => {
    const known = [order.value?.printCounts, counted.value].filter((count) => count !== undefined)
    return known.length > 0 ? Math.max(...known) : undefined
  })
  // An unknown count leaves the text undefined, whereas 0 reads as not printed.
  const countsRow = computed((): Detail => {
    const counts = printCounts.value
    const text = counts ? `${counts} 次` : '未打印'
    return { label: '打印次数', text: counts === undefined ? undefined : text }
  })
  screen.on('refreshSaleOrderPrintCounts', async ({ sn }) => {
    if (sn === ordersSn) counted.value = (await getOrderPrintCounts([sn])).get(sn)
  })

  // Preparing may take a while, so the job is dropped if the screen is no longer shown by then.
  async function handOver(way: PrintWay) {
    if (!checkRight(kind.rights.print)) return
    await prepare?.(way)
    const job: PrintJob = { orderType: kind.orderType, sn: ordersSn }
    if (screen.isShown.value) await WAYS[way](job)
  }

  const items: MenuItem[] = [
    { text: '选择打印机', icon: 'printer', run: () => handOver('choosePrinter') },
    { text: '打印预览', icon: 'eye-o', run: () => handOver('preview') },
  ]

  return { isPrinting, printCounts, countsRow, items, print: () => run(() => handOver('print')) }
}

export type DocumentPrinting = ReturnType<typeof useDocumentPrinting>
