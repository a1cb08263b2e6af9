/*
 * Lets the user give a goods number to each spec combination, by typing or by having the empty
 * ones filled. `skus` keeps the whole list while `rows` shows one SKU for each combination, so a
 * number is written through `withSpecNumber` and the rows follow. Numbers found at other goods are
 * remembered in `held`, and closing is refused while an editable row has one of these or repeats
 * another row.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { findGoodsSnHolder } from '@/domain/goods/api/goods'
import { GOODS_SN_FAULT, isValidGoodsSn } from '@/domain/goods/rules/draft/goodsCodes'
import { toastHint, toastShow } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { oneOfEachSpec, withSpecNumber } from '../../rules/skuFields'
import type { ImportSku } from '../../types'

interface Opened {
  goodsList: ImportSku[]
  generateMultipleGoodsSn?: (amount: number) => Promise<string[]>
}

/** A number for each spec combination. Those that are stored keep theirs. */
export function useSkuNumbers(opened: Opened, close: (goodsList: ImportSku[]) => void) {
  const skus = shallowRef<ImportSku[]>(opened.goodsList)
  useUnsavedGuard(() => skus.value)
  const rows = computed(() => oneOfEachSpec(skus.value))

  /** Numbers that another goods item of the company has. */
  const held = reactive(new Set<string>())
  const isRepeated = ({ goodsSn, tempStr }: ImportSku) =>
    rows.value.some((other) => other.tempStr !== tempStr && other.goodsSn === goodsSn)

  // A stored SKU is locked only if it has a number; one without may still get it.
  const goodsSnDisableEdit = ({ isNew, goodsSn }: ImportSku) => !isNew && Boolean(goodsSn)
  // A locked row is not marked itself, but an editable row with the same number is.
  const goodsSnIsExist = (row: ImportSku) =>
    row.goodsSn !== '' && !goodsSnDisableEdit(row) && (held.has(row.goodsSn) || isRepeated(row))

  /** Gives the text that the field keeps. */
  function checkGoodSnIsValid(typed: string, row: ImportSku): string {
    if (!isValidGoodsSn(typed)) {
      toastShow(GOODS_SN_FAULT, { duration: 'short', position: 'center' })
      return row.goodsSn
    }
    skus.value = withSpecNumber(skus.value, row, typed)
    return typed
  }

  // Repeats among the rows are found first, without a request. A failed lookup counts as finding
  // no holder.
  async function checkGoodsSn(row: ImportSku, goodsSn: string): Promise<void> {
    if (!goodsSn) return
    if (isRepeated({ ...row, goodsSn })) return toastShow('货号重复，请重新输入')
    const holder = await findGoodsSnHolder(goodsSn).catch(() => undefined)
    if (!holder) return void held.delete(goodsSn)
    held.add(goodsSn)
    toastShow(`此货号已被商品【${holder}】使用！`)
  }

  const isAsking = ref(false)
  const bare = computed(() => rows.value.filter(({ goodsSn }) => !goodsSn))

  // Numbers go to rows by their place in `waiting`, taken before the request. If the second of
  // three rows was typed meanwhile, its number is dropped and the third row still gets the third
  // one.
  async function createGoodsSns(): Promise<void> {
    const waiting = bare.value
    isAsking.value = true
    const goodsSns = await opened.generateMultipleGoodsSn?.(waiting.length)
    isAsking.value = false
    // The user may have typed one meanwhile.
    const lacksOne = ({ tempStr }: ImportSku) => bare.value.some((one) => one.tempStr === tempStr)
    waiting.forEach((row, place) => {
      const goodsSn = goodsSns?.[place]
      if (goodsSn && lacksOne(row)) skus.value = withSpecNumber(skus.value, row, goodsSn)
    })
  }

  function goodsSingleEditModalClose(): void {
    if (rows.value.some(goodsSnIsExist)) toastHint('存在重复的货号，请重新输入')
    else close(skus.value)
  }

  return {
    rows,
    isAsking,
    lacking: computed(() => bare.value.length),
    goodsSnDisableEdit,
    goodsSnIsExist,
    checkGoodSnIsValid,
    checkGoodsSn,
    createGoodsSns,
    goodsSingleEditModalClose,
  }
}
