const MAX_MINIMUM = 100_000

/** The digits of what was typed, as a number. */
export function typedMinimum(typed: string): number | undefined {
  const digits = typed.replace(/\D/g, '')
  return digits ? Math.min(Number(digits), MAX_MINIMUM) : undefined
}

/** How many goods items, and how many of their SKUs, a change of the minimum has reached. */
export interface MinimumCounts {
  totalCount: number
  pickGoodsNum: number
  pickGoodsSkuNum: number
  flashSaleGoodsNum: number
  neverOnSaleNum: number
}

export function getMinimumMsg(counts: MinimumCounts): string {
  const { totalCount, pickGoodsSkuNum, flashSaleGoodsNum: inFlashSale, neverOnSaleNum } = counts
  if (!inFlashSale && !neverOnSaleNum) return '设置成功'
  const succeeded = pickGoodsSkuNum - inFlashSale - neverOnSaleNum
  const start = `您选择了 ${totalCount} 件商品(共 ${pickGoodsSkuNum} 件单品)，其中 ${succeeded} 件单品的起订量调整成功，但有 `
  if (!inFlashSale) return `${start}${neverOnSaleNum} 件单品还未上架无法调整起订量`
  if (!neverOnSaleNum) return `${start}${inFlashSale} 件单品正在参加秒杀活动无法调整起订量`
  return `${start}${inFlashSale} 件单品正在参加秒杀活动调整起订量，${neverOnSaleNum} 件单品还未上架，无法调整起订量`
}
