/*
 * Turns scanned codes into quantities on the lines of a pending document. A code is first matched
 * against the goods; one that matches none may be a sale order number, for goods that leave, or
 * else a storage location. Before the first goods code counts, the user has to agree that the
 * quantities go to 0. `scanned` tells which lines the last code named, and `lateCodes` goes out
 * with `takeCode` for the saving to use.
 */
import { type Ref, shallowRef } from 'vue'
import { createLateCodes } from '@/domain/documents/editor/lateCodes'
import { joinFacts } from '@/foundation/core/text/texts'
import { showAlert, showConfirm, showPrompt, toastShow, withSpinner } from '@/foundation/platform'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { scanCode, useScanner } from '@/foundation/services'
import { mediaPlayerInStore } from '@/foundation/services/sounds/sounds'
import { chooseOne } from '@/foundation/widgets'
import { type Door, OUT } from '../doors'
import { findStoreOut, openFoundStoreOut } from '../open'
import { withAdditions } from '../rules/records'
import { isSameItem, matchCode } from '../rules/scanned'
import type { StoreLine } from '../types'
import type { Quantities } from './useQuantities'
import { shownGoodsSn } from '@/domain/goods/shownGoodsSn'

const buttons = ['取消', '确认'] as const

async function scanSaleOrderNo(orderSn: string) {
  const question = `识别到销售单：${orderSn}，请确认是否跳转至销售单对应的出库单?`
  if (!(await showConfirm(question, { buttons }))) return
  const found = await withSpinner(findStoreOut(orderSn))
  if (found) await openFoundStoreOut(found, orderSn)
  else toastShow('暂无相关单据')
}

const chooseAmong = (code: string, items: StoreLine[]) =>
  chooseOne({
    title: `条码 ${code}`,
    items,
    key: (line) => line.key,
    text: (line) => joinFacts(line.name, line.specs),
    note: ({ goodsSn, quantity, pending, unit }) =>
      joinFacts(shownGoodsSn(goodsSn), `${quantity}/${pending}${unit}`),
  })

/** Counting by scan: it begins at 0, and each code adds 1. */
export function useCounting(
  door: Door,
  quantities: Quantities,
  isByLocation: Readonly<Ref<boolean>>,
) {
  const { word } = door
  /** The lines that the last code has named. */
  const scanned = shallowRef<readonly StoreLine[]>([])
  const countable = () => withAdditions(quantities.lines.value)
  let isFirstScan = true

  /** Nothing is counted until the user agrees to begin at 0. */
  async function hasBegun() {
    if (!isFirstScan) return true
    const question = `此${word}单的${word}数量将会全部重置为零，确认通过扫码增加${word}数量?`
    // A refusal leaves `isFirstScan` true, so the next goods code asks again and no quantity is
    // lost.
    isFirstScan = !(await showConfirm(question, { buttons }))
    if (!isFirstScan) quantities.setZero()
    return !isFirstScan
  }

  async function addOne(code: string, item: StoreLine) {
    const alike = countable().filter((line) => isSameItem(line, item))
    // `find` stops at the first line that takes the 1, so a code raises one line at most. For
    // goods that leave, alike lines stand in for each other: at 2 of 2 and 0 of 3, the first has
    // no room and the second goes to 1.
    const line = (door === OUT ? alike : [item]).find(quantities.addOne)
    scanned.value = [line ?? item]
    mediaPlayerInStore.play(line ? undefined : 'goodsFull')
    if (!line) return showAlert(`该商品${word}数量已满！`, { button: '我知道了' })
    toastShow(`${code}的商品${word}数量+1`, { duration: 'short' })
  }

  function pointToLocation(code: string) {
    const there = quantities.lines.value.filter((line) => line.storageLocations.includes(code))
    scanned.value = isByLocation.value ? there : []
    const isFound = scanned.value.length > 0
    mediaPlayerInStore.play(isFound ? undefined : 'invalidBarcode')
    if (!isFound) toastShow(`本单没有条码为${code}的商品`)
  }

  const lateCodes = createLateCodes()
  const { take } = useScanner(async (code) => {
    if (lateCodes.holdBack(code)) return
    const matches = matchCode(countable(), code, isShowScannerMode())
    // Goods come first, so the jump to another document is offered just for a code that matches no
    // line here.
    if (door === OUT && matches.length === 0 && code.startsWith('XS')) return scanSaleOrderNo(code)
    // Stands before `hasBegun`, since pointing to a location changes no quantity and needs no
    // consent.
    if (matches.length === 0) return pointToLocation(code)
    if (!(await hasBegun())) return
    const item = matches.length > 1 ? await chooseAmong(code, matches) : matches[0]
    if (item) await addOne(code, item)
  })

  async function scanBarcode() {
    // Asked before the camera or the prompt opens. When the code then goes through `take`, the
    // same check lets it by without a second question.
    if (!(await hasBegun())) return
    const code = await (isShowScannerMode() ? showPrompt('请持扫码枪扫描商品条码') : scanCode())
    if (code) take(code)
    else mediaPlayerInStore.play('invalidBarcode')
  }

  return { scanned, scanBarcode, lateCodes, takeCode: take }
}

export type Counting = ReturnType<typeof useCounting>
