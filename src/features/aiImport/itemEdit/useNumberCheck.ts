/*
 * Checks goods numbers in the background and remembers those that turned out to be taken.
 * checkGoodsSn fills the set, and faultOf reads it at once when the item is confirmed.
 */
import { reactive } from 'vue'
import { findGoodsSnHolder } from '@/domain/goods/api/goods'
import { GOODS_SN_FAULT, isValidGoodsSn } from '@/domain/goods/rules/draft/goodsCodes'
import { toastShow } from '@/foundation/platform'

/** Goods numbers that cannot be taken. Nobody waits for the check, as the save refuses them too. */
export function useNumberCheck(goodsSnIsRepeat: (goodsSn: string) => boolean) {
  // Kept by number, not by field, so checks that overlap do not overwrite each other's result.
  const taken = reactive(new Set<string>())

  function mayType(goodsSn: string): boolean {
    const isValid = isValidGoodsSn(goodsSn)
    if (!isValid) toastShow(GOODS_SN_FAULT, { duration: 'short', position: 'center' })
    return isValid
  }

  async function checkGoodsSn(goodsSn: string): Promise<void> {
    if (!goodsSn) return
    const isRepeated = goodsSnIsRepeat(goodsSn)
    // A repeat within the import spares the request. A lookup that fails counts as no holder, so
    // the number is not blocked.
    const holder = isRepeated ? undefined : await findGoodsSnHolder(goodsSn).catch(() => undefined)
    if (isRepeated) toastShow('货号重复，请重新输入')
    if (holder) toastShow(`此货号已被商品【${holder}】使用！`)
    if (isRepeated || holder) taken.add(goodsSn)
    else taken.delete(goodsSn)
  }

  return {
    mayType,
    checkGoodsSn,
    // Gives undefined for a number that was not checked yet, too.
    faultOf: (goodsSn: string) => (taken.has(goodsSn) ? '货号重复，请重新输入货号' : undefined),
  }
}
