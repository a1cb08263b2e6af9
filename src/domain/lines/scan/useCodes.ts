import { isPayCode, withoutPayCodes } from '@/foundation/core/codes/barcodes'
import type { NewGoods } from '@/domain/goods/additions'
import { useScanner } from '@/foundation/services'
import { RequestError } from '@/foundation/core/http'
import { defineWindow, toastShow } from '@/foundation/platform'
import { askFor, type LineDocument } from '../lineDocument'
import { isPicked, serialNosOf } from '../rules/lines'
import { readScan, type Scanned, type ScanType } from '../rules/scanned'
import { isRefusal, type LineSerialNo, type OrderLine, type Refusal } from '../rules/types'
import { type CodeMatch, lookUpBarcode, lookUpSerialNo, lookUpSoldSerialNo } from './lookUpCode'
import {
  addedText,
  findPublicRecord,
  lostCode,
  offerImport,
  offerNewGoods,
  reportNotAdded,
} from './notices'
import { scansSerialNos } from './scanSwitches'

const chooseCandidate = defineWindow(() => import('./CandidateWindow.vue'))

/** What became of a code. */
export interface ScanRecord {
  text: string
  scanTime: number
  isAdded: boolean
  /** The goods that it added, or why it added none. */
  outcome: string
}

interface Receiver {
  add: (scanned: Scanned) => Refusal | undefined
  /** Scanned lines that are not in the document yet. */
  waitingLines?: () => OrderLine[]
  /** Takes over a barcode of several goods. Otherwise the user is asked for one of them. */
  showSeveral?: (code: string, match: CodeMatch) => Promise<unknown>
  /** Shows what a label has added, and where the document asks at first, a barcode. */
  openLine?: (line: OrderLine) => Promise<unknown>
  onRecord?: (record: ScanRecord) => void
}

/** Looks up the codes that reach the calling screen or window, one after the other. */
export function useCodes(order: LineDocument, receiver: Receiver) {
  const { store } = order
  const isClassic = store.policy.picker.isClassic
  const isReturn = store.policy.incoming === 'return'
  const scanner: ReturnType<typeof useScanner> = useScanner((code) =>
    handle(code).catch((error) => {
      if (!(error instanceof RequestError)) throw error
      return refuse(withoutPayCodes(code), ...lostCode(code, error))
    }),
  )

  /** Codes that are known to name goods, and so are no serial numbers, whatever else is scanned. */
  const goodsCodes = new Set<string>()
  function takeGoodsCode(code: string) {
    goodsCodes.add(code)
    scanner.take(code)
  }

  /** Goods numbers that were read from labels. */
  const labels = new Set<string>()
  function takeLabel(goodsSn: string) {
    labels.add(goodsSn)
    takeGoodsCode(goodsSn)
  }

  function record(text: string, outcome: string, isAdded = false) {
    receiver.onRecord?.({ text, scanTime: Date.now(), isAdded, outcome })
  }

  function refuse(code: string, message: string, reason?: Parameters<typeof reportNotAdded>[1]) {
    record(code, message)
    return reportNotAdded(message, reason)
  }

  async function reportUnknownBarcode(code: string, type: ScanType) {
    const message = `找不到条码为 ${code} 的商品`
    const info = await findPublicRecord(code, store.policy)
    // A scale's label holds weight and amount, so it is no barcode for new goods.
    const offersNew = isClassic && type === 'barcode'
    if (!info && !offersNew) return refuse(code, message)
    record(code, message)
    const rescan = ({ skuEnable, goodsSn }: NewGoods) => takeGoodsCode(skuEnable ? code : goodsSn)
    await (info ? offerImport(info, rescan) : offerNewGoods(code, { barCode: code }, rescan))
  }

  function reportUnknownLabel(code: string) {
    const message = `找不到货号为 ${code} 的商品`
    if (!isClassic) return refuse(code, message)
    record(code, message)
    // Of goods with specs, the label does not tell which one it hangs on.
    const rescan = (goods: NewGoods) => (goods.skuEnable ? undefined : takeLabel(goods.goodsSn))
    return offerNewGoods(code, { goodsSn: code }, rescan)
  }

  function reportMissing(code: string, { type, isElsewhere }: CodeMatch) {
    // It is neither shown nor offered as the barcode of new goods: it could still be charged.
    if (type !== 'scale' && isPayCode(code))
      return refuse(withoutPayCodes(code), '这是付款码，请在收款时再扫')
    if (type !== 'serial') return reportUnknownBarcode(code, type)
    if (isElsewhere) return refuse(code, `商品序列号 ${code} 不在此仓库中！`)
    const advice = isReturn ? '。退回的商品请先添加，再扫它的序列号' : ''
    return refuse(code, `找不到序列号为 ${code} 的商品${advice}`)
  }

  function hasSerialNo(goodsSn: string, code: string): boolean {
    const lines = [
      ...(store.entryOf(goodsSn)?.unitList ?? []),
      ...(receiver.waitingLines?.() ?? []),
    ]
    return lines
      .filter((line) => line.goodsSn === goodsSn)
      .some((line) => serialNosOf(line).some(({ serialNo }) => serialNo === code))
  }

  const refuseAgain = (code: string) => refuse(code, `商品序列号 ${code} 已加入销售单！`)

  /** It joins a line that is there, and so comes back at that line's price. */
  function takeBack({ line, serial }: { line: OrderLine; serial: LineSerialNo }) {
    const code = serial.serialNo
    if (hasSerialNo(line.goodsSn, code)) return refuseAgain(code)
    const refusal = store.setSerialNos(line, [...serialNosOf(line), serial])
    if (refusal) return refuse(code, refusal.message)
    record(code, `${line.name} 退回`, true)
    return toastShow(`已选择序列号${code}`, { duration: 'short', position: 'top' })
  }

  function addUnit(code: string, type: ScanType, offered: OrderLine, isLabel: boolean) {
    if (type === 'serial' && hasSerialNo(offered.goodsSn, code)) return refuseAgain(code)
    const isNew = !store.entryOf(offered.goodsSn)?.unitList.some(isPicked)
    const scanned = readScan(offered, type, code, store)
    if (isRefusal(scanned)) return refuse(code, scanned.message)
    const refusal = receiver.add(scanned)
    if (refusal) return refuse(code, refusal.message)
    record(code, addedText(scanned.line), true)
    const asks = store.policy.scan.asksAtFirst && type === 'barcode' && isNew
    return isLabel || asks ? receiver.openLine?.(scanned.line) : undefined
  }

  async function handle(code: string) {
    if (order.holdsBack?.(code)) return undefined
    order.context().logStep?.('扫码multilineSaleEditScanBarCode', { value: code })
    const isLabel = labels.delete(code)
    const isSerialNo = !goodsCodes.delete(code) && scansSerialNos(store.policy)
    const sold = isSerialNo && isReturn && (await lookUpSoldSerialNo(code, order))
    if (sold) return takeBack(sold)
    const lookUp = isSerialNo ? lookUpSerialNo : lookUpBarcode
    const match = await askFor(order, (asker) => lookUp(code, asker))
    const { type, units, rows } = match
    if (units.length === 0) {
      return isLabel ? reportUnknownLabel(code) : reportMissing(code, match)
    }

    if (type === 'scale' && store.policy.scan.ignoresScaleLabels) {
      return refuse(code, `${code} 是电子秤条码，不能加入这张单据`)
    }

    store.renewGoods(rows)
    if (units.length > 1 && type === 'barcode' && !isClassic && receiver.showSeveral) {
      return receiver.showSeveral(code, match)
    }
    const lines = units.flatMap(({ goodsSn, unitId }) => store.lineOfUnit(goodsSn, unitId) ?? [])
    const offered =
      lines.length > 1
        ? await chooseCandidate({ units: lines, hasPrices: !!store.pricing, hasViews: !!isClassic })
        : lines[0]
    return offered ? addUnit(code, type, offered, isLabel) : record(code, '对应多个商品，没有选择')
  }

  return { ...scanner, takeLabel }
}
