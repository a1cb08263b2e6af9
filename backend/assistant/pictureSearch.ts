/*
 * Puts goods with a picture into the search index and answers photo searches from it. An upload
 * returns the goods that lack a picture, and the check before it gives the same answer without
 * touching the index. A search validates the photo and its region, then reads the index.
 */
import { findGoodsBySn } from '../books/catalogue/read'
import { type Area, type Call, endpoint } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { unitRows } from '../lines/rows'
import { addToIndex, indexedGoods } from '../lines/searchImages'

const PATH = '/admin/inner/goods/searchimage'
const MOST_FOUND = 30

/** Both requests of an upload name their goods, and answer those that have no picture. */
function goodsOf({ db, input }: Call) {
  const goods = input.jsonList<string>('text').map((sn) => findGoodsBySn(db, sn))
  // Unknown numbers drop out silently; the request is refused only if none is left.
  const known = goods.filter((row) => row !== undefined)
  if (known.length === 0) refuse('请选择商品')
  const lacking = known.filter(({ imgUrl }) => !imgUrl)
  return {
    pictured: known.filter(({ imgUrl }) => imgUrl),
    lacking: lacking.map(({ id, goodsSn, name }) => ({ id, goodsSn, name })),
  }
}

function upload(call: Call) {
  const { pictured, lacking } = goodsOf(call)
  addToIndex(
    call.db,
    pictured.map(({ id }) => id),
  )
  return ok(lacking)
}

/** It compares nothing: whatever the photo shows, the index answers in its own order. */
function search({ db, input, user }: Call) {
  // The order is x1, x2, y1, y2, so 0,9,0,9 is a square. A missing or unreadable number becomes
  // NaN, fails its comparison below and is refused.
  const [x1 = NaN, x2 = NaN, y1 = NaN, y2 = NaN] = input.text('region').split(',').map(Number)
  if (!input.text('imgUrl')) refuse('缺少图片')
  if (!(x1 >= 0 && x2 > x1 && y1 >= 0 && y2 > y1)) refuse('图片的裁剪区域有误')
  // The limit is applied before the rows are built, so no more than 30 goods are looked up.
  const rows = unitRows(db, indexedGoods(db).slice(0, MOST_FOUND), { user })
    .filter((row) => row.main)
    .map((row) => ({
      ...row,
      spuName: db.value<string>('SELECT name FROM spus WHERE id = ?', row.spuId),
    }))
  return ok(rows, '示例结果，未比对照片')
}

export const pictureSearchArea: Area = {
  endpoints: [
    endpoint(`${PATH}/refreshEsByGoodsSns.ac`, (call) => {
      call.input.jsonList<string>('text')
      return ok()
    }),
    endpoint(`${PATH}/checkGoodsImages.ac`, 'goodsManView', (call) => ok(goodsOf(call).lacking)),
    endpoint(`${PATH}/uploadGoodsImages.ac`, 'goodsManView', upload),
    endpoint(`${PATH}/searchGoodsByImage.ac`, search),
  ],
}
