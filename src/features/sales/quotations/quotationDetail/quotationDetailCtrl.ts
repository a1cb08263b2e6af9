/*
 * Drives the detail screen of one quotation: it loads the quotation by the id in the screen's
 * params, derives the displayed lines and facts from it, and offers the actions on it. Exporting,
 * sharing, deleting and turning it into a sale share one runner and work on the loaded quotation,
 * while editing and copying only navigate with its id. When documents go stale, the quotation is
 * loaded again.
 */
import { computed } from 'vue'
import { useSortedGoods } from '@/domain/documents/detail/useSortedGoods'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { go, useLoad, useSave, useScreen } from '@/foundation/platform'
import { type Detail, showMenu, type WithGaps } from '@/foundation/widgets'
import { quotationLineAmount, quotationLineName } from '../../rules/quotations'
import { getQuotation } from '../api'
import { deleteQuotationItem } from '../deleteQuotation'
import { exportQuotation } from '../../exportQuotation'
import { currencyTitle } from '../rules/quotationSheet'
import { changeWholesaleOrder } from '../toSale'
import type { Quotation, QuotationLine } from '../types'

/**
 * A quotation line has a single price, so it fills both the list price and the true price. The
 * line's own picture comes before that of its spu.
 */
const shownLine = (line: QuotationLine) => ({
  id: line.id,
  goodsSn: line.goodsSn,
  goodName: quotationLineName(line),
  imgUrl: line.imgUrl || line.spuImgUrl,
  unit: line.unit,
  unitQuantity: line.quantity,
  price: line.price,
  truePrice: line.price,
  trueAmount: quotationLineAmount(line, ServerConfig.pricePrecision),
})

export function useQuotationDetail() {
  const screen = useScreen<'eventmenu.orderQuotationDetail'>()
  const { priceOrderId } = screen.params
  const quotation = useLoad(() => getQuotation(priceOrderId))
  screen.onStale('documents', quotation.reload)

  const lines = computed(() => quotation.data.value?.responsePriceOrderDts ?? [])
  // Counts different spus, not lines, and skips lines without a quantity. Two lines of spu 7 with
  // quantities 2 and 1 and one of spu 9 with 0 give 1.
  const spuNumber = computed(
    () => new Set(lines.value.filter((line) => line.quantity > 0).map((line) => line.spuId)).size,
  )

  const { saving, run } = useSave()
  /** One of these at a time, however often it is tapped. */
  const onQuotation = (act: (shown: Quotation) => Promise<unknown>) => () => {
    // Read at the tap, not when the menu is built, so an action gets the latest loaded quotation.
    // Before the first load a tap does nothing.
    const shown = quotation.data.value
    return shown && run(() => act(shown))
  }
  // Both open the same editor. For a copy, its opening leaves out the saved quotation, so the
  // lines start a new one.
  const edit = (isCopy: boolean) => go('eventmenu.orderQuotationEdit', { priceOrderId, isCopy })

  const openMenu = (tap: Event) =>
    showMenu(tap, [
      { text: '编辑', icon: 'edit', run: () => edit(false) },
      { text: '复制', icon: 'description-o', run: () => edit(true) },
      {
        text: '导出Excel',
        icon: 'down',
        run: onQuotation((shown) => exportQuotation(shown, { isShare: false })),
      },
      {
        text: '删除',
        icon: 'delete-o',
        danger: true,
        run: onQuotation(async ({ priceOrderSn }) => {
          // The screen closes only after a deletion. A cancelled question or a failed request
          // leaves it open.
          if (await deleteQuotationItem(priceOrderSn)) await screen.back()
        }),
      },
    ])

  // A quotation without a creation time leaves a gap in the list in place of the date.
  const facts = (shown: Quotation): WithGaps<Detail> => [
    { label: '报价单号', text: shown.priceOrderSn },
    !!shown.createTime && {
      label: '报价日期',
      text: dateFormat(shown.createTime, DATE_MINUTE),
    },
    {
      label: '货币符号',
      text: currencyTitle(shown.currencySymbol, ServerConfig.commonConfig.currencySymbolOptions),
    },
    { label: '备注', text: shown.remark },
  ]

  return {
    quotation,
    spuNumber,
    saving,
    openMenu,
    facts,
    goods: useSortedGoods(() => lines.value.map(shownLine)),
    share: onQuotation((shown) => exportQuotation(shown, { isShare: true })),
    sell: onQuotation((shown) => changeWholesaleOrder(shown, screen)),
  }
}
