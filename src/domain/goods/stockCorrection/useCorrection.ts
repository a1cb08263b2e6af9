import { shallowRef } from 'vue'
import { RequestError, settleTicket } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { cut, sum } from '@/foundation/core/numbers/exact'
import {
  markStale,
  showAlert,
  showChoice,
  toastShow,
  useSave,
  useWindow,
  withSpinner,
} from '@/foundation/platform'
import type { Storehouse } from '@/domain/company/types'
import { numberIn } from '../rules/stock/openingStock'
import { markGoodsStale } from '../staleMarks'
import { batchUpdateStoredNumber, getSpuStock } from '../api/stock'
import type { SkuStock, StockCount } from '../types/stock'

const QUESTION = '保存后将会针对调整库存的仓库创建盘点单，是否保存'

export interface Correction {
  spuId: number
  storehouses: Storehouse[]
  /** As it was when the window opened, with every SKU that can be corrected. */
  stock: SkuStock[]
  /** What the user has typed, by warehouse and SKU. It is reactive; null is an emptied field. */
  typed: Map<string, number | null>
}

const keyOf = (goodsSn: string, storehouseId: number) => `${storehouseId}-${goodsSn}`

/** The figures of a correction window, and the question that it asks when it is left. */
export function useCorrection({ spuId, storehouses, stock, typed }: Correction) {
  const { saving, run } = useSave()
  const bySku = (skus: SkuStock[]) =>
    new Map(skus.map((sku) => [sku.goodsSn, sku.goodsStoredVOList]))
  const held = shallowRef(bySku(stock))

  function loadedOf(goodsSn: string, storehouseId: number): number | null {
    const number = numberIn(held.value.get(goodsSn) ?? [], storehouseId)
    return number === undefined ? null : cut(number, ServerConfig.quantityPrecision)
  }

  function numberOf(goodsSn: string, storehouseId: number): number | null {
    const entered = typed.get(keyOf(goodsSn, storehouseId))
    return entered === undefined ? loadedOf(goodsSn, storehouseId) : entered
  }

  function setNumber(goodsSn: string, storehouseId: number, number: number | null = null): void {
    const key = keyOf(goodsSn, storehouseId)
    if (number === loadedOf(goodsSn, storehouseId)) typed.delete(key)
    else typed.set(key, number)
  }

  const isAdjust = (goodsSn: string, storehouseId: number) =>
    numberOf(goodsSn, storehouseId) !== loadedOf(goodsSn, storehouseId)

  const sumIn = (storehouseId: number) =>
    sum(stock.map(({ goodsSn }) => numberOf(goodsSn, storehouseId))).toNumber()

  /** An emptied field is no count. */
  const changedCounts = () =>
    storehouses.flatMap(({ id: storehouseId }) =>
      stock.flatMap(({ goodsSn }): StockCount | [] => {
        const number = numberOf(goodsSn, storehouseId)
        const isCounted = number !== null && isAdjust(goodsSn, storehouseId)
        return isCounted ? { goodsSn, storehouseId, number } : []
      }),
    )

  /** Reads the stock again, as a count of what was there before would bring back what was sold since. */
  async function hasMoved(counts: StockCount[]) {
    const shown = counts.map(({ goodsSn, storehouseId }) => loadedOf(goodsSn, storehouseId))
    held.value = bySku(await getSpuStock(spuId))
    return counts.some(
      ({ goodsSn, storehouseId }, index) => loadedOf(goodsSn, storehouseId) !== shown[index],
    )
  }

  const send = (counts: StockCount[]) =>
    run(async (ticket) => {
      try {
        // An attempt whose answer was lost may have changed the stock itself.
        const isBooked = (await settleTicket(ticket))?.booked
        if (!isBooked && (await withSpinner(hasMoved(counts)))) {
          await showAlert('库存刚刚有变动，请核对实际数量后再保存。')
          return false
        }
        await withSpinner(batchUpdateStoredNumber(counts, ticket))
      } catch (error) {
        // While an attempt is open, nobody knows whether it has failed.
        if (!(error instanceof RequestError) || ticket.pendingKey) throw error
        toastShow('部分仓库库存数量调整失败，已标红处理。')
        return false
      }
      markGoodsStale({ spuId, change: 'updated' })
      markStale('documents')
      toastShow('库存数量调整成功。')
      typed.clear()
      return true
    })

  useWindow().beforeDismiss(async () => {
    if (saving.value) return false
    const counts = changedCounts()
    if (counts.length === 0) return true
    const choice = await showChoice(QUESTION, ['不保存', '保存'])
    return choice === 2 ? ((await send(counts)) ?? false) : choice === 1
  })

  return { loadedOf, numberOf, setNumber, isAdjust, sumIn }
}
