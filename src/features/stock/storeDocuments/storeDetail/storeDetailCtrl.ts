/*
 * Gives the detail screen of a store document its data and actions, for goods going out and coming
 * in alike. The screen's name settles the door and the `status` param the stage, and by these two
 * `load` reads the document and evens it out. `shown` holds the result and is shared by printing,
 * delivery and revoking, while the goods list, the extras and the amount are derived from it and
 * follow when it changes. The number typed for a message and the chosen image scale are kept
 * beside it for as long as the screen's state lives.
 */
import { computed } from 'vue'
import { setting } from '@/domain/company/settings'
import { copyItem } from '@/domain/documents/detail/copyItem'
import type { LineExtras } from '@/domain/documents/detail/lineExtras'
import { useDocumentPrinting } from '@/domain/documents/detail/useDocumentPrinting'
import { useRevoke } from '@/domain/documents/detail/useRevoke'
import { useShownDocument } from '@/domain/documents/detail/useShownDocument'
import { useSortedGoods } from '@/domain/documents/detail/useSortedGoods'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import type { SavedLine } from '@/domain/documents/rules/savedDocuments'
import { publishGoods } from '@/domain/goods/publishing/publish'
import { showGoodImage } from '@/domain/goods/showGoodImage'
import { SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import { bluetoothPackeLabel } from '@/domain/printing/BluetoothPrintService'
import { useShownDelivery } from '@/features/delivery/shownDelivery'
import { createSmsPreview } from '@/features/delivery/smsReminder'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { shownNumber, usableNumber } from '@/foundation/core/text/phoneNumbers'
import { defineWindow, go, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { exportExcelTableByImgeScale } from '@/foundation/services/export/exportFiles'
import type { Detail, MenuItem, WithGaps } from '@/foundation/widgets'
import { viewGoodsSerialNos } from '../../lines/goodsSerialNos'
import { getStoreDocument, type StoreDocument } from '../api'
import { DETAIL_DELIVERY } from '../deliveryPolicy'
import { type Door, doorOfState, OUT, type Stage } from '../doors'
import { findCardHolder, findStoreOut, isStoreOutNumber, openFoundStoreOut } from '../open'
import { getExportExcelData, getShowTableColumns } from '../rules/exportTable'
import { amountOf, getTotalAmount, mainQuantityOf } from '../rules/quantities'
import { stateOf, withAdditions } from '../rules/records'
import { STORE_STATUS, type StoreLine, type StoreOrder } from '../types'
import { useWechatNotice } from './useWechatNotice'

const openSmsWindow = defineWindow(() => import('./SmsWindow.vue'))

/**
 * Keeps the store line beside the fields of a saved line, so that pictures, serial numbers and the
 * export can go back to it.
 */
type ShownLine = SavedLine & { line: StoreLine }

/**
 * Judged by the letters in the order's number alone; `orderType` has no say here. An empty number
 * serves no sale.
 */
const servesSale = ({ orderSn }: StoreOrder) => orderSn.includes('XS')

/** A revoked pending document shows what was to pass. `clientId` is whom a list named for it. */
async function load(door: Door, stage: Stage, sn: string, clientId?: number) {
  const { order, lines, ...rest } = await getStoreDocument(door, stage, sn)
  // This is where prices are withheld: `truePrice` becomes undefined on the lines, and the price
  // columns, the amounts and the total below go by that.
  const showsPrices = door === OUT && setting('showStoreOutPrice')
  // Additions become lines of their own and `additions` is emptied, or they would count twice when
  // flattened again. At the pending stage `quantity` takes over the pending figure, so later code
  // needs to read one field only. For a sale the client id from the list wins; otherwise
  // `oppositeId` counts as a client only beside a client's name.
  return {
    ...rest,
    order: {
      ...order,
      state: stateOf(order),
      clientId:
        (servesSale(order) && clientId) || (order.clientName ? order.oppositeId : undefined),
    },
    lines: withAdditions(lines).map((line) => ({
      ...line,
      additions: [],
      quantity: stage === 'pending' ? line.pending : line.quantity,
      truePrice: showsPrices ? line.truePrice : undefined,
    })),
  }
}

/**
 * Mind the names: `number` carries the stock, `unitQuantity` what passes. An addition without an
 * id gets 0. The amount stays undefined without a price, so that an unknown amount does not look
 * like 0.
 */
function shownLine(line: StoreLine): ShownLine {
  const { ref, goodsSn, specs, imgUrl, unit, truePrice } = line
  return {
    line,
    id: ref.id ?? 0,
    goodsSn,
    specs,
    imgUrl,
    unit,
    truePrice,
    goodName: line.name,
    number: line.stock,
    unitQuantity: line.quantity,
    trueAmount: truePrice === undefined ? undefined : amountOf(line, ServerConfig.pricePrecision),
    remark: line.dtRemark || line.remark,
    storageLocationName: line.storageLocations.join(','),
  }
}

/**
 * The letters DB in the order's number come first. Otherwise a done number decides, which
 * `toStoreOrder` leaves as an empty string when there is none.
 */
function serialTypeOf({ orderSn, doneSn }: StoreOrder) {
  if (orderSn.includes('DB')) return SERIAL_FROM_TYPE.STORE_TRANSFER_OUT
  return doneSn ? SERIAL_FROM_TYPE.WHOLESALE_OUT : SERIAL_FROM_TYPE.WHOLESALE_WOUT
}

function extrasOf(
  door: Door,
  { order, lines }: Pick<StoreDocument, 'order' | 'lines'>,
): LineExtras<ShownLine> {
  // One row for each serial number, bearing its goods only: three numbers of goods A give three
  // equal rows.
  const rows = lines.flatMap(({ goodsSn, serialNos }) => serialNos.map(() => ({ goodsSn })))
  const ordersSn = order.doneSn || order.pendingSn
  const shared = {
    showsLocations: true,
    showPictures: ({ line }: ShownLine) => showGoodImage({ goodId: line.goodsId }),
  }
  // Through OUT the serial numbers are described by document number and type. Through the other
  // door `view` shows those the loaded lines already carry, gathered over the lines of the goods
  // in question.
  if (door === OUT) return { ...shared, serialNos: { rows, ordersSn, type: serialTypeOf(order) } }
  return {
    ...shared,
    serialNos: {
      rows,
      view: ({ name, unitList }) =>
        viewGoodsSerialNos({
          name,
          storehouseName: order.storehouseName ?? '',
          chosen: unitList.flatMap(({ line }) => line.serialNos),
          quantity: mainQuantityOf(unitList.map(({ line }) => line)),
        }),
    },
  }
}

/** To another document by its number, or to a client's documents by her member card. */
async function scanToJump() {
  const code = await scanCode({ failure: '扫描失败！' })
  if (!code) return
  // A code in the form of a store-out number is not tried as a member card, even when no document
  // is found for it.
  if (isStoreOutNumber(code)) {
    const found = await withSpinner(findStoreOut(code))
    return found ? openFoundStoreOut(found, code) : toastShow('暂无相关单据')
  }
  const clientObj = await withSpinner(findCardHolder(code))
  return clientObj ? go('eventmenu.storeOutList', { clientObj }) : toastShow('暂无相关单据')
}

export function useStoreDetail() {
  const { name, params } = useScreen<'eventmenu.storeOutOrderDetail'>()
  const door = doorOfState(name)
  const isOut = door === OUT
  // In the params, a revoked status stands for a pending document that was revoked. It is then
  // read at the pending stage and shows its pending quantities; any other status leads to the done
  // stage.
  const isPending = Number(params.status) === STORE_STATUS.revoked
  const shown = useShownDocument(door.kind, (sn) =>
    load(door, isPending ? 'pending' : 'done', sn, params.clientId),
  )
  const { ordersSn, order, isBooked } = shown
  const document = shown.detail.data
  // Yields undefined until the document is there.
  const goods = useSortedGoods(() => document.value?.lines.map(shownLine))
  const printing = useDocumentPrinting(shown)
  const delivery = useShownDelivery(shown, {
    policy: DETAIL_DELIVERY,
    editRight: door.kind.rights.edit,
    withoutWaybill: !isOut || isPending,
  })
  // The screens call the number `orderNo`, the revoke `ordersSn`.
  const revokeItem = useRevoke(
    { ...shown, kind: { ...door.kind, numberKey: 'ordersSn' } },
    async () => ((await delivery.settleBeforeRevoke()) ? {} : undefined),
  )
  // One priced line is enough, since a line can lack a price even where prices are shown.
  const hasPrices = computed(() => goods.lines.value.some((line) => line.truePrice !== undefined))

  const getSmsPreview = createSmsPreview('outStoreTips')
  // Kept so that opening the window again offers the number typed last, ahead of the client's own.
  let typedNumber = ''
  // The preview is awaited while the argument is built, so the window does not open before the
  // text is there.
  async function sendSms() {
    await openSmsWindow({
      clientName: order.value?.clientName ?? '',
      cellphone: typedNumber || (usableNumber(order.value?.cellphone) ?? ''),
      preview: await withSpinner(getSmsPreview()),
      onNumber: (cellphone) => (typedNumber = cellphone),
    })
  }

  let imageScale: string | undefined
  function exportExcel() {
    // The same precision goes to columns and rows. Without prices the columns get undefined rather
    // than 0, as 0 places would still show them.
    const places = ServerConfig.pricePrecision
    return exportExcelTableByImgeScale({
      imageScale,
      // Remembered for the next export from this screen.
      imageScaleChangeFn: (scale) => (imageScale = scale),
      generation: 'first',
      isShare: true,
      usualScale: setting('scaleImage'),
      fileName: `出库单导出${order.value?.doneSn ?? ''}`,
      sections: [
        {
          type: 'table',
          columns: getShowTableColumns(hasPrices.value ? places : undefined),
          datas: getExportExcelData(
            goods.lines.value.map(({ line }) => line),
            places,
          ),
          totalKeys: ['outNumber', 'trueAmount'],
          largeColKeys: ['goodName'],
        },
      ],
    })
  }

  // The contact named for the delivery goes before the client. This is read whenever the menu is
  // built, so changes to the delivery show up in the next one.
  function sheetReceiver() {
    const { contact, contactNumber } = delivery.delivery.value
    return {
      orderSn: ordersSn,
      name: contact || (order.value?.clientName ?? ''),
      phone: contactNumber || shownNumber(order.value?.cellphone),
      remark: order.value?.remark ?? '',
    }
  }

  // Both the sales return in the menu and the WeChat notice hang on this, and it stays false until
  // the order has loaded.
  const isOfSale = computed(
    () => isOut && isBooked.value && !!order.value && servesSale(order.value),
  )

  const storeOutItems = (): WithGaps<MenuItem> => [
    isOfSale.value &&
      copyItem({
        name: '销售退货单',
        editor: 'eventmenu.saleReturnEdit',
        rights: ['wholesaleRejectOrderEdit'],
        params: () => ({ outOrderSn: ordersSn }),
      }),
    delivery.printItem(sheetReceiver()),
    { text: '贴包单打印', icon: 'gift-o', run: () => bluetoothPackeLabel(ordersSn) },
    { text: '导出Excel', icon: 'share-o', run: exportExcel },
  ]

  const publishItem: MenuItem = {
    text: '发布到云相册',
    icon: 'photo-o',
    right: 'goodsManEdit',
    // Lines without a goods number are left out. Additions are published as well, because `load`
    // has made them lines.
    run: () => publishGoods(document.value?.lines.filter(({ goodsSn }) => goodsSn) ?? []),
  }

  // Built anew on each call, since what it offers depends on the state of the moment. Items that
  // do not apply stay in the list as falsy gaps, and the revoke gets the right of its door.
  function menu() {
    const revoke = revokeItem()
    return [
      ...printing.items,
      ...(isOut ? storeOutItems() : [isBooked.value && publishItem]),
      operationRecordsItem(ordersSn),
      revoke && { ...revoke, right: door.revokeRight },
    ]
  }

  // Falsy entries are gaps here too: the pending number is dropped where `ordersSn` already is
  // that number, and a cost of 0 gets no row.
  const facts = (header: StoreOrder): WithGaps<Detail> => [
    { label: '单号', text: ordersSn },
    { label: '关联单号', text: header.orderSn },
    !isPending && { label: `待${door.word}单号`, text: header.pendingSn },
    { label: '仓库', text: header.storehouseName },
    { label: '业务日期', text: dateFormat(header.businessTime, DATE_MINUTE) },
    { label: '制单人', text: header.handlerName },
    { label: '配货员', text: header.distributionUserName },
    !!header.otherCost && {
      label: header.otherAccountItemName ?? '其他费用',
      amount: header.otherCost,
    },
    isOut && printing.countsRow.value,
    { label: '备注', text: header.remark },
  ]

  // For anything but a booked sale the notice gets no client id. `amount` is undefined without
  // prices, not 0.
  return {
    shown,
    goods,
    printing,
    delivery,
    isOut,
    isPending,
    isOfSale,
    menu,
    facts,
    sendSms,
    scanToJump,
    notice: useWechatNotice(() => (isOfSale.value ? order.value?.clientId : undefined)),
    extras: computed(() => document.value && extrasOf(door, document.value)),
    amount: computed(() =>
      hasPrices.value
        ? getTotalAmount(document.value?.lines ?? [], ServerConfig.pricePrecision)
        : undefined,
    ),
  }
}
