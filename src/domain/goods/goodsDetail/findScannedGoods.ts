/*
 * Turns a scanned code into one goods row by using it as the name filter of the goods list. One
 * hit is answered at once, several open a paged chooser, and none leads to the offer to add the
 * goods.
 */
import { checkRight, showConfirm, withSpinner } from '@/foundation/platform'
import { choosePaged } from '@/foundation/widgets'
import { addGoodsWithCode, findBarcodeInfo } from '../goodsList/unknownCode'
import { getGoodsList } from '../api/list'
import type { GoodsListRow } from '../types/list'
import { noGoodsFilters } from '../rules/goodsQuery'
import { shownGoodsSn } from '../shownGoodsSn'

const search = (name: string, page: number) =>
  getGoodsList({ ...noGoodsFilters(), name }, { page, pageSize: 20 })

async function offerToAdd(code: string): Promise<void> {
  const notFound = `找不到条码为${code}的商品`
  if (!checkRight('goodsManEdit', { toast: notFound })) return
  if (!(await showConfirm(notFound, { buttons: ['取消', '新增商品'] }))) return
  await addGoodsWithCode(code, await withSpinner(findBarcodeInfo(code)))
}

/** The goods that a code means. The user chooses among several, and may add one that is missing. */
export async function findScannedGoods(code: string): Promise<GoodsListRow | undefined> {
  const { rows, records } = await withSpinner(search(code, 1))
  // The answer is undefined here even if the user adds the goods, because rows stays as it was
  // read.
  if (records === 0) await offerToAdd(code)
  if (records <= 1) return rows[0]
  return choosePaged<GoodsListRow>({
    title: '选择商品',
    // Clearing the search box brings back the hits of the scanned code, not the whole list.
    load: (page, keyword) => search(keyword || code, page),
    key: ({ goodId }) => goodId,
    text: ({ name }) => name,
    note: ({ goodsSn }) => shownGoodsSn(goodsSn),
  })
}
