/*
 * Offers a paged search for whole goods items rather than single SKUs. The chooser asks
 * `searchSpus` for pages, which turns the reply's optional fields into complete `SpuOption` rows,
 * and asks `mayChoose` before it accepts a row. Items already used elsewhere stay visible and
 * explain themselves by a toast.
 */
import { diraServices, type OptionListPage, unlessRefused } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { toastShow } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { choosePaged } from '@/foundation/widgets'

/** A goods item with all its specs and units. */
export interface SpuOption {
  spuId: number
  name: string
  goodsSn: string
  imgUrl: string
}

interface SpuPick {
  selectedSpuId?: number
  /** These can be seen, but not chosen, for the reason in `disabledTip`. */
  usedSpuIds?: readonly number[]
  disabledTip?: string
}

async function searchSpus(page: number, searchKey: string) {
  type Reply = Sent<OptionListPage<Omit<SpuOption, 'imgUrl'> & { spuImgUrl: string }>>
  const reply = await diraServices.postEncode<Reply>(
    '/admin/inner/goods/es/searchGoodsForSpu.ac',
    { page, searchKey, storehouseId: -1 },
    { params: { clientId: 0 } },
  )
  // A refused reply does not get past `unlessRefused`, while an accepted one without a list counts
  // as an empty page. The picture arrives as `spuImgUrl` and is renamed here.
  const rows = (unlessRefused(reply).optionList ?? []).map((sent): SpuOption => ({
    ...{ spuId: sent.spuId ?? 0, name: sent.name ?? '', goodsSn: sent.goodsSn ?? '' },
    imgUrl: sent.spuImgUrl ?? '',
  }))
  return { rows, total: reply.totalPage ?? 0 }
}

export const pickSpu = ({ selectedSpuId, usedSpuIds = [], disabledTip = '' }: SpuPick = {}) =>
  choosePaged<SpuOption>({
    title: '选择商品',
    placeholder: '名称/货号/条码',
    scan: () => scanCode({ failure: '扫描失败！' }),
    load: searchSpus,
    key: ({ spuId }) => spuId,
    text: ({ name }) => name,
    note: ({ goodsSn }) => goodsSn,
    selected: selectedSpuId,
    mayChoose({ spuId }) {
      // The current item stays choosable even if the caller lists it as used: with 5 selected and
      // [5, 8] used, 5 is accepted and 8 gives the toast.
      const isUsed = spuId !== selectedSpuId && usedSpuIds.includes(spuId)
      if (isUsed) toastShow(disabledTip)
      return !isUsed
    },
  })
