/*
 * Prepares all that the detail screen of a transfer shows and offers. `useShownDocument` loads the
 * document, and printing, revoking and storing at once are built on what it returns, so it has to
 * run first. Goods, extras and amount follow the loaded transfer and are undefined until it is
 * there. The menu is put together anew at each call, from the state of that moment.
 */
import { computed } from 'vue'
import { copyItem } from '@/domain/documents/detail/copyItem'
import type { LineExtras } from '@/domain/documents/detail/lineExtras'
import { useBesides } from '@/domain/documents/detail/useBesides'
import { useDocumentPrinting } from '@/domain/documents/detail/useDocumentPrinting'
import { useRevoke } from '@/domain/documents/detail/useRevoke'
import { useShownDocument } from '@/domain/documents/detail/useShownDocument'
import { useSortedGoods } from '@/domain/documents/detail/useSortedGoods'
import { useStoreAtOnce } from '@/domain/documents/detail/useStoreAtOnce'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import type { SavedLine } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import type { Detail, WithGaps } from '@/foundation/widgets'
import { viewGoodsSerialNos } from '../../lines/goodsSerialNos'
import { storeInItems, storeOutItems } from '../../storeLinks'
import { getTransfer, transferPictures } from '../api'
import { TRANSFER, TRANSFER_PATH } from '../kind'
import { waitingStatus } from '../texts'
import { saleCopyOf } from '../saleCopy'
import type { Transfer, TransferEditParams, TransferLine, TransferOrder } from '../types'

const REVOKE_WARNING = '单据撤销将还原调入、调出库存的库存，且撤销后不可恢复，是否确认撤销该单据？'

type ShownLine = SavedLine & Omit<TransferLine, 'truePrice' | 'trueAmount'>

/**
 * Takes the price fields off where the server told none; the zeros that stand in for them would
 * otherwise pass for real prices.
 */
const shownLines = ({ goodsGroup, hasPrices }: Transfer): ShownLine[] =>
  hasPrices ? goodsGroup : goodsGroup.map(({ truePrice, trueAmount, ...line }) => line)

function extrasOf({ order, goodsGroup, serialNos }: Transfer): LineExtras<ShownLine> {
  const lastLines = new Map(goodsGroup.map((line) => [line.goodsSn, line.id]))
  return {
    note: ({ id, goodsSn, outBeforeNumber = '—', inBeforeNumber = '—', mainUnitName }) =>
      lastLines.get(goodsSn) === id &&
      `调拨前：调出仓 ${outBeforeNumber}${mainUnitName}，调入仓 ${inBeforeNumber}${mainUnitName}`,
    serialNos: {
      rows: serialNos,
      // Serial numbers belong to the SKU and not to a unit, so the quantities of all its unit
      // lines are added up to go with them.
      view: ({ goodsSn, name, unitList }) =>
        viewGoodsSerialNos({
          name,
          storehouseName: order.inStorehouseName,
          chosen: serialNos.filter((serial) => serial.goodsSn === goodsSn),
          quantity: toNumber(sumBy(unitList, (line) => line.quantity)),
        }),
    },
  }
}

function copyTransferItem({ order, goodsGroup }: Transfer) {
  // An unknown `woutNumber` is undefined and not 0, so such goods count as not yet gone.
  const hasLeft = order.state === ORDER_STATE.sold && order.woutNumber === 0
  return copyItem(
    {
      name: TRANSFER.texts.name,
      editor: TRANSFER.states.editor(),
      rights: [TRANSFER.rights.edit],
      // Passes the order and lines on without the serial numbers, so the copy starts with none.
      params: (): TransferEditParams => ({ copyOrder: { order, goodsGroup } }),
    },
    {
      name: '销售单',
      editor: industryRouter.saleEdit,
      rights: ['wholesaleOrderEdit'],
      // The sale is to start from the warehouse where the goods are: the receiving one once all
      // have gone out, otherwise the sending one, as with a draft or a revoked transfer.
      params: () => saleCopyOf(hasLeft ? order.inStorehouseId : order.outStorehouseId, goodsGroup),
    },
  )
}

export function useTransferDetail() {
  const shown = useShownDocument(TRANSFER, getTransfer)
  const { ordersSn, order } = shown
  const transfer = shown.detail.data
  const printing = useDocumentPrinting(shown)
  const revokeItem = useRevoke(shown, undefined, REVOKE_WARNING)
  // Both ways share one address pattern: `out` gives `outStoreByOneTime.ac` and `in` gives
  // `inStoreByOneTime.ac`.
  const atOnce = (way: 'out' | 'in') =>
    useStoreAtOnce(shown, way, `${TRANSFER_PATH}/${way}StoreByOneTime.ac`, undefined, 'orderSn')

  // Only a booked transfer has store documents to lead to. While something waits, or may wait,
  // both pairs of items stay even if the company's setting is off.
  function storeItems() {
    if (!order.value || !shown.isBooked.value) return []
    const isWaiting = !!waitingStatus(order.value)
    return [...storeOutItems(ordersSn, isWaiting), ...storeInItems(ordersSn, isWaiting)]
  }

  // The row of print counts may be missing, hence a list with gaps.
  const facts = (header: TransferOrder): WithGaps<Detail> => [
    { label: '单号', text: header.orderNo },
    { label: '业务日期', text: dateFormat(header.businessTime, DATE_MINUTE) },
    { label: '制单人', text: header.submitUserName },
    printing.countsRow.value,
    { label: '备注', text: header.remark },
  ]

  return {
    shown,
    printing,
    facts,
    goods: useSortedGoods(() => transfer.value && shownLines(transfer.value)),
    extras: computed(() => transfer.value && extrasOf(transfer.value)),
    amount: computed(() =>
      transfer.value?.hasPrices
        ? toNumber(sumBy(transfer.value.goodsGroup, (line) => line.trueAmount))
        : undefined,
    ),
    pictures: useBesides(order, () => transferPictures(ordersSn).list()).data,
    storeOut: atOnce('out'),
    storeIn: atOnce('in'),
    // Entries may be empty here, as the copy item is until the transfer has loaded.
    menu: () => [
      transfer.value && copyTransferItem(transfer.value),
      ...storeItems(),
      ...printing.items,
      operationRecordsItem(ordersSn),
      revokeItem(),
    ],
  }
}
