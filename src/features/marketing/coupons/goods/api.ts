import { diraServices, pageOf, type RowsPage, unlessRefused } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'

const LIST = '/admin/shop/wechat/commodity/commodityListJSON.ac?goodsUnion=y'

interface ShopGoods {
  goodsId: number
  spuId: number
  goodsSn: string
  goodsName: string
  defaultPic: string
}

const BLANK: ShopGoods = { goodsId: 0, spuId: 0, goodsSn: '', goodsName: '', defaultPic: '' }

async function readGoods(path: string, conditions: object) {
  const reply = await diraServices.postArrParamEncode<RowsPage<Sent<ShopGoods>>>(path, conditions)
  return pageOf<Sent<ShopGoods>, ShopGoods>(unlessRefused(reply), (row) => filled(BLANK, row))
}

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
      rows: rows.map((row): GoodsToChoose => ({ ...row, goodsIds: [row.goodsId] })),
    }
  }
  const { rows, ...rest } = await readGoods(`${LIST}&searchMode=1`, conditions)
  // A coupon holds for SKUs, and a goods item's row names only one of them.
  const spuIds = rows.map(({ spuId }) => spuId)
  const skus = rows.length > 0 ? await readGoods(`${LIST}&isAll=1`, { spuIds }) : { rows: [] }
  const idsOf = ({ spuId, goodsId }: ShopGoods) => {
    const ids = skus.rows.filter((sku) => sku.spuId === spuId).map((sku) => sku.goodsId)
    return ids.length > 0 ? ids : [goodsId]
  }
  return { ...rest, rows: rows.map((row): GoodsToChoose => ({ ...row, goodsIds: idsOf(row) })) }
}

/** The SKUs with these numbers, as the shop has them now. */
export const findShopGoods = async (goodsSns: string[]): Promise<number[]> =>
  (await readGoods(`${LIST}&isAll=1`, { goodsSns })).rows.map(({ goodsId }) => goodsId)
