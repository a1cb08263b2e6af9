/*
 * Asks the back end for what home's search and scan need: goods by text or code, best sellers,
 * help articles and the links that scans may open. Each function turns its reply into plain rows,
 * so that callers meet an empty list where the reply names none. The paged searches also return a
 * total beside their rows.
 */
import { salePriceOf } from '@/domain/goods/rules/offeredGoods'
import {
  getGoodSearchRangeList,
  getUserGoodSearchRangeList,
} from '@/domain/lines/search/searchRange'
import type { GoodsKey } from '@/domain/lines/rules/policy'
import { toUnitRow, type WireGoods, type WireGoodsPage } from '@/domain/lines/wire'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import {
  accepted,
  diraServices,
  pageOf,
  unlessRefused,
  type CloudResult,
  type Envelope,
  failingWith,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import type { HelpItem, HotSaleRow, ScanEntry } from '../types'

/** What a row does not tell of its price is unknown, and not 0. */
const toFoundGoods = (sent: Sent<WireGoods>) => ({
  ...toUnitRow(sent),
  tradePrice: salePriceOf(sent),
})

export type FoundGoods = ReturnType<typeof toFoundGoods>

/**
 * The default dimensions are read anew at each call, so a changed search range takes effect with
 * the next search. They are sent as one comma-separated text.
 */
export async function searchGoods(
  page: number,
  searchKey: string,
  dimensions = getUserGoodSearchRangeList(),
) {
  const reply = await diraServices.postEncode<WireGoodsPage>(
    '/admin/inner/goods/es/searchGoods.ac',
    { page, searchKey, dimensions: dimensions.join() },
    { params: { clientId: '' } },
  )
  return pageOf(unlessRefused(reply), toFoundGoods)
}

/** The first page of a scan covers every dimension, whatever range the user has chosen for typing. */
export const searchByCode = (code: string) =>
  searchGoods(
    1,
    code,
    getGoodSearchRangeList().map(({ key }) => key),
  )

/** The goods that bear this very code, on any of their units. */
export async function getGoodsOfCode(barCode: string): Promise<GoodsKey[]> {
  // A refused reply is turned into a failure before the catch, so refusals and broken requests
  // both go through the same scan message.
  const reply = await diraServices
    .postEncode<WireGoodsPage>('/admin/inner/goods/goodsExactSelectForOrder.ac', { barCode })
    .then(unlessRefused)
    .catch(failingWith('扫码获取商品信息失败'))
  // Rows are per unit, so one goods item may come back several times. Reduced to one row per
  // goodId, a single result means a single item, which handleScan relies on.
  return uniqueArray((reply.optionList ?? []).map(toUnitRow), 'goodId')
}

/** Of seven whole days, today included. */
export async function getHotSales(): Promise<HotSaleRow[]> {
  // On the 10th this asks from the start of the 4th to the start of the 11th, which makes seven
  // days.
  const reply = await diraServices.fullPathPostEncode<CloudResult<{ rows?: HotSaleRow[] } | null>>(
    `${ServerConfig.cloudServer}/report-zel/sale/goods/getSkuGoodsSaleVolumeList.ac`,
    {
      createTimeBegin: getOffsetDayBeginStr(Date.now(), -6),
      createTimeEnd: getOffsetDayBeginStr(Date.now(), 1),
    },
    { ignoreError: true },
  )
  // A row without its id or its number is dropped, since HotSaleRow promises both.
  return (reply.resultObject?.rows ?? []).flatMap((sent) => {
    const { goodsId, goodsSn } = sent
    return goodsId && goodsSn ? filled<HotSaleRow>({ goodsId, goodsSn }, sent) : []
  })
}

const HELP_PAGE_SIZE = 10
/** The articles for phones, and those for every client. The service wants it encoded so. */
const HELP_FILTER = '%26%26filter%3Dclient_type%3D2%20OR%20client_type%3D0'

export async function searchHelp(page: number, keyword: string) {
  // An empty keyword is answered at once, without a request.
  if (!keyword) return { rows: [], total: 0 }
  // Pages count from 1 and hits from 0: page 3 starts at hit 20. The same start makes each row's
  // position run on across pages.
  const start = (page - 1) * HELP_PAGE_SIZE
  // The query is joined by hand, and the filter is already encoded. Encoding the whole again would
  // turn its percent signs into %25, so only the keyword is encoded here.
  const query = [
    `config=start:${start},hit:${HELP_PAGE_SIZE}`,
    'searchAppIds=tavrel_zel_help',
    `filter=${HELP_FILTER}`,
    `queryString=${encodeURIComponent(keyword)}`,
  ]
  type Found = { result?: { items?: HelpItem[] | null; total?: number | null } | null } | null
  const address = `${ServerConfig.mmsServer}/front/openSearch/searchService.ac?${query.join('&')}`
  const found = accepted(await diraServices.fullPathHttpPost<Envelope<Found>>(address))?.result
  return {
    rows: (found?.items ?? []).map((item, position) => ({
      ...filled<HelpItem>({}, item),
      position: start + position,
    })),
    // This service counts hits, not pages.
    total: Math.ceil((found?.total ?? 0) / HELP_PAGE_SIZE),
  }
}

export async function getMainScanConfig(): Promise<ScanEntry[]> {
  // The document is edited apart from the app, so anything but a list counts as no entries.
  const { scanList } = await getDmsDocument<{ scanList?: ScanEntry[] | null }>('mainScan')
  return Array.isArray(scanList) ? scanList : []
}
