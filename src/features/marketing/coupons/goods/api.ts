import {
  diraServices,
  type FormFields,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'

const LIST = '/admin/shop/wechat/commodity/commodityListJSON.ac?goodsUnion=y'

interface ShopGoods {
  goodsId?: number
  spuId?: number
  goodsSn: string
  goodsName: string
  defaultPic: string
}

const BLANK: ShopGoods = { goodsSn: '', goodsName: '', defaultPic: '' }

async function readGoods(path: string, conditions: FormFields) {
  const reply = await diraServices.postArrParamEncode<RowsPage<ShopGoods>>(path, conditions)
  return pageOf(unlessRefused(reply), (row) => filled(BLANK, row))
}

const idsOf = (rows: readonly ShopGoods[]) => rows.flatMap(({ goodsId }) => goodsId ?? [])

/** A goods item with all its SKUs, or one of them, as something that a coupon is limited to. */
export interface GoodsToChoose extends Omit<ShopGoods, 'goodsId'> {
  goodsIds: number[]
}

export interface GoodsToChooseQuery {
  categoryIdsStr: string
  searchKey: string
  /** `GoodsMode`. */
  showType: number
}

/** Whether goods are listed as goods items or as single SKUs. */
export const GoodsMode = { singles: 1, items: 2 } as const

export async function getGoodsToChoose(page: number, query: GoodsToChooseQuery) {
  const { categoryIdsStr, searchKey: words, showType } = query
  const conditions = { page, categoryIdsStr, commodityName: words, goodsSn: words, barCode: words }
  if (showType === GoodsMode.singles) {
    const { rows, ...rest } = await readGoods(LIST, conditions)
    return {
      ...rest,
      rows: rows.map((row): GoodsToChoose => ({ ...row, goodsIds: idsOf([row]) })),
    }
  }
  const { rows, ...rest } = await readGoods(`${LIST}&searchMode=1`, conditions)
  // A coupon holds for SKUs, and a goods item's row names only one of them.
  const spuIds = rows.flatMap(({ spuId }) => spuId ?? [])
  const skus = spuIds.length > 0 ? await readGoods(`${LIST}&isAll=1`, { spuIds }) : { rows: [] }
  const skuIdsOf = (row: ShopGoods) => {
    const ids = row.spuId ? idsOf(skus.rows.filter(({ spuId }) => spuId === row.spuId)) : []
    return ids.length > 0 ? ids : idsOf([row])
  }
  return { ...rest, rows: rows.map((row): GoodsToChoose => ({ ...row, goodsIds: skuIdsOf(row) })) }
}

/** The SKUs with these numbers, as the shop has them now. */
export const findShopGoods = async (goodsSns: string[]): Promise<number[]> =>
  idsOf((await readGoods(`${LIST}&isAll=1`, { goodsSns })).rows)
