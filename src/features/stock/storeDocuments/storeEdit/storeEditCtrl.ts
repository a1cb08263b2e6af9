/*
 * Puts together the state and actions of the editor for one pending document, for goods that leave
 * as well as for goods that come. The quantities are the shared state: views list them, scanning
 * and typing change them, and storing sends them. The returned object is what a screen works with,
 * and `door` decides where the two directions part, such as in prices, shortages, printing and the
 * choice of serial numbers.
 */
import { computed, ref } from 'vue'
import { setting } from '@/domain/company/settings'
import { REMARK_LENGTH } from '@/domain/documents/types'
import { openGoods } from '@/domain/lines/goodsScreens'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { OrderType } from '@/foundation/core/constants/orderType'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showPrompt, toastShow, useScreen } from '@/foundation/platform'
import { type Door, OUT } from '../doors'
import { getTotalAmount, goodsShortOfStock, linesOfGoods } from '../rules/quantities'
import { withAdditions } from '../rules/records'
import type { StoreLine } from '../types'
import type { StoreOpening } from './opening'
import { chooseLeaving, enterComing } from './serialNos'
import { useCounting } from './useCounting'
import { useQuantities } from './useQuantities'
import { useStoreHeading } from './useStoreHeading'
import { useStoring } from './useStoring'
import { useViews } from './useViews'

async function editRemark(line: StoreLine) {
  const options = { message: line.name, defaultText: line.dtRemark, maxlength: REMARK_LENGTH }
  // A prompt that gives null or undefined keeps the old remark, while an empty text replaces it.
  line.dtRemark = (await showPrompt('商品备注', options)) ?? line.dtRemark
}

const visitGoods = ({ goodsId }: StoreLine) =>
  goodsId ? openGoods({ goodId: goodsId, spuId: 0 }, false) : toastShow('商品信息异常')

export function useStoreEditor(door: Door, opening: StoreOpening) {
  const { order } = opening
  const isOut = door === OUT
  const quantities = useQuantities(door, opening.lines)
  const { lines } = quantities
  const heading = useStoreHeading(door, opening)
  const views = useViews(quantities, order.storehouseId)
  // Built after the views, because a scanned location code names lines only while they are listed
  // by location.
  const counting = useCounting(door, quantities, views.isByLocation)
  const isDeleting = ref(false)
  useScreen().endOnBack(
    () => isDeleting.value,
    () => (isDeleting.value = false),
  )
  // Decided once from the lines the editor was opened with, so lines that a later read adds do not
  // change it. One line with a price is enough, and a price of 0 is a price.
  const showsPrices =
    isOut &&
    setting('showStoreOutPrice') &&
    opening.lines.some((line) => line.truePrice !== undefined)

  function remove(gone: StoreLine[]) {
    quantities.remove(gone)
    if (lines.value.length === 0) isDeleting.value = false
  }

  const printPending = () =>
    goBluetoothPrintList({ orderType: OrderType.storeWoutOrder, sn: order.pendingSn })

  return {
    door,
    isOut,
    order,
    quantities,
    heading,
    views,
    isDeleting,
    showsPrices,
    remove,
    editRemark,
    visitGoods,
    scanned: counting.scanned,
    scanBarcode: counting.scanBarcode,
    ...useStoring(door, order, quantities, heading, counting),
    remarkLength: REMARK_LENGTH,
    shortGoods: computed(() => (isOut ? goodsShortOfStock(lines.value) : new Set<string>())),
    amount: computed(() => getTotalAmount(lines.value, ServerConfig.pricePrecision)),
    // Serial numbers are handled for the goods item, so the lines and additions that share the
    // tapped line's `goodsSn` go along with it.
    editSerialNos: (line: StoreLine) =>
      (isOut ? chooseLeaving : enterComing)(
        order,
        linesOfGoods(withAdditions(lines.value), line.goodsSn),
        line,
      ),
    menu: () => [
      isOut && {
        text: '打印待出库单',
        icon: 'printer',
        right: door.kind.rights.print,
        run: printPending,
      },
      { text: '移除商品', icon: 'delete-o', run: () => (isDeleting.value = true) },
    ],
  }
}

export type StoreEditor = ReturnType<typeof useStoreEditor>
