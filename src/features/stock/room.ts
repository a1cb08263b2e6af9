/*
 * Declares the stock area to the platform: its print kinds, document kinds, screens and menu
 * functions. A function's state is the name of a screen, so renaming a screen means changing both.
 * Screens are loaded on demand, while the icons are imported as raw SVG text with this module.
 * Conditions that depend on company settings or user rights are passed as functions, so they are
 * evaluated when asked and not when the module is loaded.
 */
import arrowsLeftRight from '@phosphor-icons/core/duotone/arrows-left-right-duotone.svg?raw'
import basket from '@phosphor-icons/core/duotone/basket-duotone.svg?raw'
import bellRinging from '@phosphor-icons/core/duotone/bell-ringing-duotone.svg?raw'
import history from '@phosphor-icons/core/duotone/clock-counter-clockwise-duotone.svg?raw'
import hourglass from '@phosphor-icons/core/duotone/hourglass-medium-duotone.svg?raw'
import listChecks from '@phosphor-icons/core/duotone/list-checks-duotone.svg?raw'
import lockers from '@phosphor-icons/core/duotone/lockers-duotone.svg?raw'
import puzzlePiece from '@phosphor-icons/core/duotone/puzzle-piece-duotone.svg?raw'
import trayArrowDown from '@phosphor-icons/core/duotone/tray-arrow-down-duotone.svg?raw'
import trayArrowUp from '@phosphor-icons/core/duotone/tray-arrow-up-duotone.svg?raw'
import warehouse from '@phosphor-icons/core/duotone/warehouse-duotone.svg?raw'
import { setting } from '@/domain/company/settings'
import { anyRight } from '@/foundation/core/appContext'
import { baseBusiness, storeInfo } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'
import { ASSEMBLY, assemblyScreens } from './assembly/screens'
import { COUNT, countScreens } from './counts/screens'
import { STOCK_PRINTS } from './print/kinds'
import { STORE_IN, STORE_OUT } from './storeDocuments/kinds'
import { storeDocumentScreens } from './storeDocuments/screens'
import { TRANSFER } from './transfers/kind'

/**
 * Decides between two ways of picking. When it is true, the entries for store-in, store-out and
 * picking from store-out documents are listed, and picksNoSales is true as well, which hides
 * picking from sales. When it is false, picking from sales appears only if pickingWhiteList is on.
 */
const keepsStoreDocuments = () => setting('woutOrWinStore')

/** Companies that keep no store-out documents may pick from their sale orders. */
const picksNoSales = () => !setting('pickingWhiteList') || keepsStoreDocuments()

/**
 * Governs only the two batch entries among the functions. The batch screens themselves are
 * registered in either case.
 */
const keepsBatches = () => setting('goodsBatchEnable')

/**
 * Shared by two screens, which open the same component under different names: one for store-out
 * documents and one for sale orders. Only the first asks for storeOutOrderView.
 */
const pickList = () => import('./picking/pickList/PickList.vue')

/**
 * The spread sets come from the folders of their document kinds. With equal keys the later entry
 * would win, so a screen name must be used only once over all of them. The satisfies check
 * compares the whole with Room and keeps the literal keys.
 */
export default {
  prints: STOCK_PRINTS,
  documentKinds: [ASSEMBLY, COUNT, TRANSFER, STORE_OUT, STORE_IN],
  screens: {
    ...assemblyScreens,
    ...countScreens,
    'eventmenu.storeTransferList': {
      // Seeing transfers takes the view right alone, which the detail screen asks for too. Editing
      // is governed by separate rights.
      load: () => import('./transfers/transferList/TransferList.vue'),
      right: 'storeTransferOrderView',
    },
    'eventmenu.storeTransferEdit': {
      load: () => import('./transfers/transferEdit/TransferEdit.vue'),
      // Either right is enough, so a user who may only save drafts can still open the editor. The
      // call is wrapped in a function because the rights belong to the signed-in user and must not
      // be read while the module loads.
      right: () => anyRight('storeTransferOrderSaveDraft', 'storeTransferOrderConfirm'),
    },
    'eventmenu.storeTransferDetail': {
      // The detail shows one particular transfer, so it depends on being told which.
      load: () => import('./transfers/transferDetail/TransferDetail.vue'),
      right: 'storeTransferOrderView',
      needsParams: true,
    },
    ...storeDocumentScreens,
    'eventmenu.stockSearch': {
      load: () => import('./queries/stockSearch/StockSearch.vue'),
      right: 'goodsStoredView',
    },
    'eventmenu.stockWarnList': {
      load: () => import('./queries/stockWarnings/StockWarnings.vue'),
      right: 'goodsStoredView',
    },
    'eventmenu.serialNoList': { load: () => import('./queries/serialNos/SerialNoList.vue') },
    'eventmenu.batchQuery': {
      // Reached from the menu and also from a row of the stock search, which passes a goodsSn. It
      // can open without parameters too, and then starts with an empty search key.
      load: () => import('./queries/batchStock/BatchStock.vue'),
      right: 'goodsStoredView',
    },
    'eventmenu.batchFlow': {
      load: () => import('./queries/batchFlow/BatchFlow.vue'),
      right: 'goodsStoredView',
    },
    'eventmenu.goodStoreQuery': {
      // The journal and its settings lie outside the queries folder but ask for the same right as
      // the stock queries, so whoever may see stock may see its history.
      load: () => import('./journal/StockJournal.vue'),
      right: 'goodsStoredView',
    },
    'eventmenu.goodsStoreRecord': {
      load: () => import('./journal/JournalSettings.vue'),
      right: 'goodsStoredView',
    },
    'eventmenu.storageLocationList': {
      // Locations have a right of their own: being allowed to view stock does not open them.
      load: () => import('./locations/LocationList.vue'),
      right: 'storehouseMan',
    },
    'eventmenu.storageLocationDetail': {
      load: () => import('./locations/LocationGoods.vue'),
      right: 'storehouseMan',
      needsParams: true,
    },
    'eventmenu.storeOutListNew': { load: pickList, right: 'storeOutOrderView' },
    'eventmenu.storeOutSaleList': { load: pickList },
    'eventmenu.pickGoodsMain': {
      // A picking task works on what was chosen beforehand, so it needs parameters and has no
      // entry among the functions.
      load: () => import('./picking/pickTask/PickTask.vue'),
      needsParams: true,
    },
  },
  // prettier-ignore
  functions: [
    { key: 'STORECHECK', hashValue: '50', name: '库存盘点', hint: '数一数货', drawing: listChecks, state: 'eventmenu.storeList', heading: baseBusiness, place: 430 },
    { key: 'STORETRANSFER', hashValue: '51', name: '库存调拨', hint: '仓库间调货', drawing: arrowsLeftRight, state: 'eventmenu.storeTransferList', heading: baseBusiness, place: 440 },
    { key: 'ASSEMBLYLIST', hashValue: '88', name: '组装拆卸', hint: '配礼包、拆套装', drawing: puzzlePiece, state: 'eventmenu.assemblyList', heading: baseBusiness, place: 450 },
    { key: 'STOREIN', hashValue: '52', name: '入库管理', hint: '到货、收货', drawing: trayArrowDown, state: 'eventmenu.storeInList', heading: baseBusiness, place: 460, isListed: keepsStoreDocuments },
    { key: 'STOREOUT', hashValue: '53', name: '出库管理', hint: '配货、发货', drawing: trayArrowUp, state: 'eventmenu.storeOutList', heading: baseBusiness, place: 470, isListed: keepsStoreDocuments },
    { key: 'PICKLIST', hashValue: '99', name: '拣货出库', hint: '多单一起拣', drawing: basket, state: 'eventmenu.storeOutListNew', heading: baseBusiness, place: 480, isListed: keepsStoreDocuments },
    { key: 'STOREOUTSALELIST', hashValue: '93', name: '销售出库', hint: '多单一起拣', drawing: basket, state: 'eventmenu.storeOutSaleList', heading: baseBusiness, place: 490, entranceHide: picksNoSales },
    { key: 'STORESTOCKSEARCH', hashValue: '55', name: '库存查询', hint: '还有多少货', drawing: warehouse, state: 'eventmenu.stockSearch', heading: storeInfo, place: 500 },
    { key: 'STOCKWARN', hashValue: '56', name: '库存预警', hint: '缺货、积压', drawing: bellRinging, state: 'eventmenu.stockWarnList', heading: storeInfo, place: 510 },
    { key: 'STORAGELOCATION', hashValue: '94', name: '库位管理', hint: '货放在哪里', drawing: lockers, state: 'eventmenu.storageLocationList', heading: storeInfo, place: 530 },
    { key: 'STOCKJOURNAL', hashValue: '95', name: '库存流水', hint: '每一笔进出', drawing: history, state: 'eventmenu.goodStoreQuery', heading: storeInfo, place: 540 },
    { key: 'BATCHQUERY', hashValue: '96', name: '批次查询', hint: '临期、过期', drawing: hourglass, state: 'eventmenu.batchQuery', heading: storeInfo, place: 550, isListed: keepsBatches },
    { key: 'BATCHFLOW', hashValue: '97', name: '批次流水', hint: '批次的去向', drawing: history, state: 'eventmenu.batchFlow', heading: storeInfo, place: 560, isListed: keepsBatches },
  ],
} satisfies Room
