import { computed, ref, shallowRef } from 'vue'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { cut, quotient } from '@/foundation/core/numbers/exact'
import { usePagedList } from '@/foundation/widgets'
import { getBatchGoodsStoredList } from '../api/batches'
import type { BatchPlace, LineBatch } from '../types/batches'
import type { IncomingGoods } from './batchFormCtrl'

export interface BatchLine {
  timeStamp: number
  /** Tells the line from the SKU's others. */
  label: string
  unitName: string
  rate: number
  batch?: LineBatch
}

export interface BatchChoice extends BatchPlace {
  goodsSn: string
  name: string
  storehouseName?: string
  /** The SKU's lines that have a quantity. */
  lines: readonly BatchLine[]
  /** The line to begin with. */
  timeStamp: number
  /** Where goods come in, a batch can be typed as well as chosen. */
  incoming?: IncomingGoods
  /** Goods can come in, or be found, of a batch that has no stock in the books. */
  zeroNumber?: boolean
}

export function useBatchChoice(choice: BatchChoice) {
  const { goodsSn, zeroNumber } = choice
  const lines = shallowRef(choice.lines)
  const selectTimeStamp = ref(choice.timeStamp)
  const line = computed(
    () => lines.value.find((other) => other.timeStamp === selectTimeStamp.value) ?? lines.value[0],
  )
  // A line is often split just to take a second batch, so batches once given are changed one by one.
  const allProductsUnifiedBatch = ref(
    choice.lines.length === 1 || choice.lines.every((other) => !other.batch),
  )

  const keyword = ref('')
  const batches = usePagedList({
    query: () => keyword.value,
    load: (page, batchSn) =>
      getBatchGoodsStoredList({ goodsSn, batchSn, page, zeroNumber }, choice),
    key: (batch) => batch.batchId,
  })

  function give(batch: LineBatch | undefined) {
    const takes = (other: BatchLine) => allProductsUnifiedBatch.value || other === line.value
    if (!batch) return
    lines.value = lines.value.map((other) =>
      takes(other) ? { ...other, batch: { ...batch } } : other,
    )
  }

  /** A batch's stock in the unit of the edited line. */
  function stockText(number: number): string {
    const { rate = 1, unitName = '' } = line.value ?? {}
    return `${cut(quotient(number, rate || 1), ServerConfig.quantityPrecision)}${unitName}`
  }

  return {
    lines,
    line,
    selectTimeStamp,
    allProductsUnifiedBatch,
    keyword,
    batches,
    give,
    stockText,
  }
}
