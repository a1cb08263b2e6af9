/*
 * Turns scanned codes into order lines. A code is looked up by serial number or in general,
 * depending on a switch, and the match is reported as missing, handed over whole, or narrowed to
 * one unit. That unit is read back from the store as a line and passed to the receiver, whose
 * refusal is shown to the user.
 */
import { watch } from 'vue'
import { useScanner } from '@/commonModule'
import { RequestError } from '@/core/http'
import { defineWindow } from '@/platform'
import { askFor, type OrderGoods } from '../orderGoods'
import { serialNosOf } from '../rules/lines'
import { readScan, type Scanned } from '../rules/scanned'
import { type GoodsUnitRow, isRefusal, type OrderLine, type Refusal } from '../rules/types'
import { type CodeMatch, lookUpCode, lookUpSerialNo } from './lookUpCode'
import { dealWithBarcodeGoodsAbsence, reportNotAdded } from './notices'
import { isScanSwitchOn } from './scanSwitches'

const chooseCandidate = defineWindow(() => import('./CandidateWindow.vue'))

interface Receiver {
  add: (scanned: Scanned) => Refusal | undefined
  /** Scanned lines that are not in the document yet. */
  waitingLines?: () => OrderLine[]
  /** Takes over a barcode of several goods. Otherwise the user is asked for one of them. */
  showSeveral?: (code: string, match: CodeMatch) => Promise<unknown>
}

/** Looks up the codes that reach the calling screen or window, one after the other. */
export function useCodes(order: OrderGoods, receiver: Receiver) {
  const { store } = order
  // The type is written out because inference would go in a circle: the callback reaches
  // reportMissing, which uses scanner.take.
  const scanner: ReturnType<typeof useScanner> = useScanner((code) =>
    handle(code).catch((error) => {
      // A failed request costs only this code, which the notice names. Other errors are passed on.
      if (!(error instanceof RequestError)) throw error
      return reportNotAdded(`${code} 没有加入单据：${error.message}`)
    }),
  )

  function reportMissing(code: string, { type, rows }: CodeMatch) {
    if (type !== 'serial') return dealWithBarcodeGoodsAbsence(code, scanner.take)
    // Rows without units mean that the serial number is known but not available in this warehouse.
    const isElsewhere = rows.length > 0
    return reportNotAdded(
      isElsewhere ? `商品序列号 ${code} 不在此仓库中！` : `找不到序列号为 ${code} 的商品`,
    )
  }

  // A serial number may stand in the document or still wait in the receiver, so both are searched
  // before it is added.
  function hasSerialNo(goodsSn: string, code: string): boolean {
    const lines = [
      ...(store.entryOf(goodsSn)?.unitList ?? []),
      ...(receiver.waitingLines?.() ?? []),
    ]
    return lines
      .filter((line) => line.goodsSn === goodsSn)
      .some((line) => serialNosOf(line).some(({ serialNo }) => serialNo === code))
  }

  function addUnit(code: string, { type }: CodeMatch, { goodsSn, unitId }: GoodsUnitRow) {
    if (type === 'serial' && hasSerialNo(goodsSn, code)) {
      return { message: `商品序列号 ${code} 已加入销售单！` }
    }
    const offered = store.lineOfUnit(goodsSn, unitId)
    const scanned = offered && readScan(offered, type, code, store.policy)
    return !scanned || isRefusal(scanned) ? scanned : receiver.add(scanned)
  }

  async function handle(code: string) {
    order.context().logStep?.('扫码', { value: code })
    const lookUp = isScanSwitchOn('isSerialNumberSearch') ? lookUpSerialNo : lookUpCode
    const match = await askFor(order, (context) => lookUp(code, context))
    const { type, units, rows } = match
    if (units.length === 0) return reportMissing(code, match)

    // This must come before addUnit, which reads the unit's line from the store and not from the
    // match.
    store.renewGoods(rows)
    if (units.length > 1 && type === 'barcode' && receiver.showSeveral) {
      return receiver.showSeveral(code, match)
    }
    // If the choice yields no unit, nothing is added and nothing is reported.
    const unit = units.length > 1 ? await chooseCandidate({ units }) : units[0]
    const refusal = unit && addUnit(code, match, unit)
    if (refusal) await reportNotAdded(refusal.message)
  }

  /** A window waits for this before it closes, or its last codes would go with it. */
  async function allHandled(): Promise<true> {
    if (scanner.isHandling.value) {
      // Handling is under way here, so the first change of the flag is its end.
      await new Promise((resolve) => watch(scanner.isHandling, resolve, { once: true }))
    }
    return true
  }

  return { ...scanner, allHandled }
}
