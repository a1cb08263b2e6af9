/*
 * Reads and changes flash sales through the cloud, and finds the goods and SKUs that can go into
 * them. Replies are checked for a refusal first and then laid over defaults, so that callers meet
 * empty texts and lists instead of gaps. Goods are fetched side by side with the unit dictionary,
 * which gives the names of units sent by id alone. The last two functions concern the shop itself:
 * whether goods are on sale there and whether buyers can pay.
 */
import { getUnits } from '@/domain/goods/api/dictionaries'
import type { GoodsQuery } from '@/domain/goods/pickers/goodsSearch'
import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  givenFields,
  ifAccepted,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { getPayConfig } from '@/features/shop/payments/api'
import type {
  FlashGoodsRow,
  FlashPromotion,
  FlashSale,
  FlashSaleGoods,
  FlashSku,
  FlashSpuDetail,
  FlashUnit,
} from './types'
import { namedSpecs } from '../rules/flashSales'

const PATH = '/admin/inner/flashsale'

const NO_GOODS: FlashSaleGoods = { goodsSn: '', name: '' }
const NO_SALE: FlashSale = { name: '', goodsSn: '', flashSaleGoodsList: [] }

function toSale(sent?: Sent<FlashSale> | null): FlashSale {
  const sale = filled(NO_SALE, sent)
  // The goods rows need a pass of their own, since `NO_SALE` has just an empty list to offer and
  // no defaults for what is in it.
  const rows = sale.flashSaleGoodsList.map((row) => filled(NO_GOODS, row))
  return Object.assign(sale, { flashSaleGoodsList: rows })
}

/** `state` 0 stands for all of them. */
export async function getFlashSales(page: number, state: number) {
  // A `state` of 0 is sent as null, any other as it is.
  const reply = await diraServices.post<RowsPage<FlashSale>>(`${PATH}/getFlashSaleList.ac`, {
    state: state || null,
    page,
  })
  return pageOf(unlessRefused(reply), toSale)
}

export async function getFlashSale(id?: number) {
  const path = `${PATH}/getFlashSaleDetail.ac`
  return toSale(accepted(await diraServices.post<Envelope<FlashSale>>(path, { id })))
}

/** A saved flash sale with what promotes it. The cloud first counts anew what one online has sold. */
export async function getAllData({ id, goodsSn, state }: FlashSale) {
  const named = { id, goodsSn }
  // The count is awaited before the two reads below; started together with them, it could leave
  // them with the old figures.
  if (state !== 1) await diraServices.post(`${PATH}/refreshFlashSaleStatistics.ac`, named)
  const [spread, sale] = await Promise.all([
    diraServices.post<Envelope<FlashPromotion>>(`${PATH}/getSpreadData.ac`, named),
    getFlashSale(id),
  ])
  // Refused promotion data leave `promotion` empty, while a refused sale fails the whole call, as
  // `getFlashSale` goes through `accepted`.
  return { promotion: filled<FlashPromotion>({}, ifAccepted(spread)), sale }
}

export async function saveFlashSale(sale: FlashSale, ticket: SaveTicket) {
  const path = `${PATH}/saveFlashSale.ac`
  // The reply is shaped like a sale that was read, so the caller can go on with it in place of the
  // one sent.
  return toSale(accepted(await diraServices.post<Envelope<FlashSale>>(path, sale, { ticket })))
}

/** Answers its new state. */
export async function moveFlashSale(
  action: 'begin' | 'end' | 'stop',
  id: number,
  ticket: SaveTicket,
) {
  const fallback = action === 'stop' ? '停止失败，请稍后重试' : '网络错误，请稍后重试'
  // The action is part of the path: "begin" posts to `beginFlashSale.ac`.
  const path = `${PATH}/${action}FlashSale.ac`
  const reply = await diraServices.post<Envelope<{ state: number }>>(path, { id }, { ticket })
  return accepted(reply, fallback)?.state ?? undefined
}

export async function removeFlashSale(id: number, ticket: SaveTicket) {
  accepted(await diraServices.post<Envelope>(`${PATH}/removeFlashSale.ac`, { id }, { ticket }))
}

const NO_ROW: FlashGoodsRow = {
  goodsSn: '',
  commodityName: '',
  defaultPic: '',
  unit: '',
  skuInfoList: [],
  unitInfoList: [],
}
const NO_UNIT: FlashUnit = { goodsSn: '', unitName: '' }

/** The cloud often gives a unit by its id alone. */
export async function getUnitNames() {
  // Goods can be shown without the dictionary, so its failure is not passed on. A unit whose name
  // is not found then reads "—", and one without an id has an empty name.
  const units = await unlessFailed(getUnits())
  return (unitId?: number | null) =>
    unitId ? (units?.find(({ id }) => id === unitId)?.name ?? '—') : ''
}
type UnitNames = Awaited<ReturnType<typeof getUnitNames>>

/**
 * The dictionary's name is placed among the defaults, so a name that the cloud sends with the unit
 * wins over it.
 */
const toGoods = (sent: Sent<FlashGoodsRow>, nameOf: UnitNames): FlashGoodsRow => ({
  ...filled(NO_ROW, sent),
  skuInfoList: (sent.skuInfoList ?? []).map((sku) =>
    filled<FlashGoodsRow['skuInfoList'][number]>({ goodsSn: '' }, sku),
  ),
  unitInfoList: (sent.unitInfoList ?? []).map((unit) =>
    filled({ ...NO_UNIT, unitName: nameOf(unit.unitId) }, unit),
  ),
})

async function listGoods(query: FormFields) {
  const path = `${PATH}/getFlashSaleGoods.ac`
  const [reply, nameOf] = await Promise.all([
    diraServices.postEncode<RowsPage<FlashGoodsRow>>(path, query),
    getUnitNames(),
  ])
  return pageOf(unlessRefused(reply), (row) => toGoods(row, nameOf))
}

export function findFlashGoods(page: number, query: GoodsQuery) {
  const { keyword, brandIds, categoryIdsStr, sidx, sord } = query
  // One keyword is tried as bar code, number and name. An empty one adds none of these fields.
  const words = keyword && { barCode: keyword, goodsSn: keyword, commodityName: keyword }
  // A single brand is sent: of several chosen, the first.
  const blandId = brandIds[0] ?? ''
  return listGoods({
    searchMode: 1,
    categoryIdsStr,
    blandId,
    operator: 3,
    page,
    sidx,
    sord,
    ...(words || undefined),
  })
}

export async function getGoodsByGoodsSn(goodsSn: string) {
  const { rows } = await listGoods({ page: 1, goodsSns: [goodsSn] })
  // The rows found are not taken on trust: the number must equal that of the item, of one of its
  // units or of one of its SKUs. Otherwise the answer is `undefined`.
  return rows.find(
    (row) =>
      row.goodsSn === goodsSn ||
      [...row.unitInfoList, ...row.skuInfoList].some((entry) => entry.goodsSn === goodsSn),
  )
}

/** A goods item's specs, units and SKUs. A single nameless unit stands for pieces. */
export async function getSpuDetail(spuId?: number): Promise<FlashSpuDetail> {
  const path = `${PATH}/getSpuDetail.ac`
  const [reply, nameOf] = await Promise.all([
    diraServices.post<Envelope<FlashSpuDetail>>(path, undefined, { params: { spuId } }),
    getUnitNames(),
  ])
  const sent = accepted(reply)
  // The name sent comes first, then the dictionary's. A missing or zero id becomes null with the
  // name "件", so SKUs and `goodsUnits` write a nameless unit alike.
  const unitOf = ({ unitId, unitName }: Sent<Pick<FlashSku, 'unitId' | 'unitName'>>) =>
    unitId ? { unitId, unitName: unitName || nameOf(unitId) } : { unitId: null, unitName: '件' }
  const flashSaleGoods = (sent?.flashSaleGoods ?? []).map((sku) => ({
    ...filled(NO_GOODS, sku),
    ...unitOf(sku),
  }))
  return {
    spuPropertyList: namedSpecs(sent?.spuPropertyList ?? [], flashSaleGoods),
    goodsUnits: (sent?.goodsUnits ?? []).map(unitOf),
    flashSaleGoods,
  }
}

/** Puts a goods item into the shop: with specs all its SKUs. */
export async function putOnSale({ skuEnable, spuId, goodsId }: FlashGoodsRow) {
  const path = '/admin/shop/wechat/commodity'
  // With `skuEnable` the item goes by its `spuId`, in a list of one; otherwise by its `goodsId`.
  const reply = skuEnable
    ? await diraServices.post<Envelope>(`${path}/commodityPutOnSaleBySpu.ac`, { spuIds: [spuId] })
    : await diraServices.postEncode<Envelope>(`${path}/putGoodsOnSale.ac`, givenFields({ goodsId }))
  accepted(reply, '上架失败')
}

/** Whether the shop's buyers can pay at once, which a flash sale needs. Only a clear no stops it. */
export async function takesPayments(): Promise<boolean> {
  const { wxpaySwitch, balanceSwitch } = (await getPayConfig()).config
  // With one switch off and the other unknown the answer is still true; it is false only when both
  // are off.
  return isOn(wxpaySwitch) !== false || isOn(balanceSwitch) !== false
}
