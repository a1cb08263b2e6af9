import { computed, reactive } from 'vue'
import { toastShow } from '@/foundation/platform'
import { findGoodsSnHolder } from '../../api/goods'
import { GOODS_SN_FAULT, isValidGoodsSn } from '../../rules/draft/goodsCodes'
import type { SkuDraft } from '../../rules/draft/goodsDraft'

/** The number field of one SKU. */
export function useGoodsSnCheck(sku: () => SkuDraft) {
  const holders = reactive(new Map<string, string | undefined>())

  const GoodsSnIsExistMsg = computed(() => {
    const holder = holders.get(sku().goodsSn.trim())
    return holder ? `此货号已被商品【${holder}】使用！` : ''
  })

  /** Gives the text that the field keeps. */
  function accept(typed: string): string {
    if (isValidGoodsSn(typed)) sku().goodsSn = typed
    else toastShow(GOODS_SN_FAULT, { duration: 'short', position: 'center' })
    return sku().goodsSn
  }

  /** Only an early warning: the save is refused anyway. */
  async function checkAvailable(): Promise<void> {
    const goodsSn = sku().goodsSn.trim()
    if (!goodsSn || sku().id) return
    holders.set(goodsSn, await findGoodsSnHolder(goodsSn).catch(() => undefined))
  }

  return { GoodsSnIsExistMsg, accept, checkAvailable }
}
