import { diraServices, type OptionListPage, pageOf, unlessRefused } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { joinFacts } from '@/foundation/core/text/texts'
import { scanCode } from '@/foundation/services'
import { choosePaged, type ChooserOrder, showMenu } from '@/foundation/widgets'
import { offeredName, salePriceOf } from '../rules/offeredGoods'
import { shownGoodsSn } from '../shownGoodsSn'

/** One SKU, with the barcode and the prices of its main unit. */
export interface GoodsOption {
  id: number
  goodsSn: string
  name: string
  unit: string
  barCode: string
  tradePrice?: number
  /** Missing for a user who may not see purchase prices. */
  factoryPrice?: number
  /** The JSON text of its spec values; none for goods without specs. */
  skuProperty?: string
}

async function searchGoodsOptions(page: number, searchKey: string, order?: ChooserOrder) {
  const reply = await diraServices.postEncode<OptionListPage<GoodsOption>>(
    '/admin/inner/goods/goodsSelectForOrder.ac',
    { page, searchKey, unitMain: 1, ...(order && { sidx: order.sidx, sord: order.sord }) },
  )
  const blank = { id: 0, goodsSn: '', name: '', unit: '', barCode: '' }
  return pageOf(unlessRefused(reply), (sent) => ({
    ...filled<GoodsOption>(blank, sent),
    name: offeredName(sent),
    tradePrice: salePriceOf(sent),
    skuProperty: sent.skuProperty || undefined,
  }))
}

/** The SKU that bears this very barcode, on any of its units. */
export async function getGoodsByBarCode(barCode: string) {
  const reply = await diraServices.postEncode<OptionListPage<GoodsOption>>(
    '/admin/inner/goods/goodsExactSelectForOrder.ac',
    { barCode },
  )
  const goods = unlessRefused(reply).optionList?.[0]
  return goods?.goodsSn ? { goodsSn: goods.goodsSn, name: offeredName(goods) } : undefined
}

const ORDERS = [
  { sidx: 'name', text: '名称' },
  { sidx: 'goodsSn', text: '货号' },
  { sidx: 'tradePrice', text: '销售价' },
  { sidx: 'updateTime', text: '更新时间' },
]

/** Each starts downward and turns when it is chosen again. The newest change always comes first. */
export function nextOrder(sidx: string, current?: ChooserOrder): ChooserOrder['sord'] {
  const isTurned = current?.sidx === sidx && current.sord === 'desc' && sidx !== 'updateTime'
  return isTurned ? 'asc' : 'desc'
}

async function chooseOrder(tap: Event, current?: ChooserOrder): Promise<ChooserOrder | undefined> {
  const entries = ORDERS.map((order) => ({ ...order, checked: order.sidx === current?.sidx }))
  const chosen = await showMenu(tap, entries)
  if (!chosen) return undefined
  const sord = nextOrder(chosen.sidx, current)
  return { sidx: chosen.sidx, sord, text: `${chosen.text} ${sord === 'desc' ? '↓' : '↑'}` }
}

interface OneGoods {
  title?: string
  keyword?: string
  takesOnlyHit?: boolean
  isSortable?: boolean
  /** The `goodsSn` of the current one. */
  selected?: string
}

/** One SKU that is on sale, where no quantity is wanted. A search that finds just one picks it. */
export const pickOneGoods = ({
  title = '选择商品',
  keyword = '',
  takesOnlyHit = true,
  isSortable = false,
  selected,
}: OneGoods = {}) =>
  choosePaged<GoodsOption>({
    title,
    selected,
    keyword,
    takesOnlyHit,
    placeholder: '名称/货号/条码',
    scan: () => scanCode(),
    load: searchGoodsOptions,
    chooseOrder: isSortable ? chooseOrder : undefined,
    key: ({ goodsSn }) => goodsSn,
    text: ({ name }) => name,
    note: ({ goodsSn, tradePrice, unit }) =>
      joinFacts(
        shownGoodsSn(goodsSn),
        tradePrice !== undefined && `${lbCurrency(tradePrice)}${unit && `/${unit}`}`,
      ),
  })
