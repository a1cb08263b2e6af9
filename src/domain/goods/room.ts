/*
 * Maps the goods screens to their components and lists the menu entries that lead to them. Each
 * screen sits under a state name and is loaded by a dynamic import, so its code is fetched only
 * once `load` is called. The `state` of a menu entry repeats a key of `screens`, so a renamed key
 * must change in both places. The hide check of the specs entry is a function, so the setting is
 * read at each call, not when this module loads.
 */
import barcode from '@phosphor-icons/core/duotone/barcode-duotone.svg?raw'
import parcel from '@phosphor-icons/core/duotone/package-duotone.svg?raw'
import plusSquare from '@phosphor-icons/core/duotone/plus-square-duotone.svg?raw'
import swatches from '@phosphor-icons/core/duotone/swatches-duotone.svg?raw'
import treeStructure from '@phosphor-icons/core/duotone/tree-structure-duotone.svg?raw'
import { setting } from '@/domain/company/settings'
import { goodsInfo } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/**
 * Two screens spread or use this object, so a changed component or right reaches both. `as const`
 * keeps the right a literal type, where it would otherwise widen to `string`.
 */
const editor = { load: () => import('./goodsEdit/GoodsEdit.vue'), right: 'goodsManEdit' } as const

export default {
  screens: {
    'eventmenu.goodEdit': editor,
    'eventmenu.addGoodsForPurchase': { ...editor, needsParams: true },
    'eventmenu.storeTab': {
      load: () => import('./goodsList/GoodsList.vue'),
      right: 'goodsManView',
    },
    'eventmenu.goodScanMain': {
      load: () => import('./goodsDetail/GoodsDetail.vue'),
      needsParams: true,
    },
    'eventmenu.batchOperation': {
      load: () => import('./bulkChanges/BulkChanges.vue'),
      // The right depends on how the screen is opened: a truthy `isFromAblum` asks for the view
      // right, and a false or absent one for the edit right.
      right: ({ isFromAblum }) => (isFromAblum ? 'goodsManView' : 'goodsManEdit'),
    },
    'eventmenu.goodsCategory': {
      load: () => import('./categories/GoodsCategory.vue'),
      right: 'goodsManView',
    },
    'eventmenu.generateBarCode': {
      load: () => import('./barcodeRules/BarcodeRules.vue'),
      right: 'barcodeConfigView',
    },
    'eventmenu.specList': {
      load: () => import('./specs/list/SpecList.vue'),
      right: 'goodsManView',
    },
  },
  // prettier-ignore
  functions: [
    { key: 'GOODMGMT', hashValue: '1', name: '商品管理', hint: '价格、库存', drawing: parcel, state: 'eventmenu.storeTab', heading: goodsInfo, place: 10 },
    { key: 'GOODADD', hashValue: '3', name: '新增商品', hint: '录入新货', drawing: plusSquare, state: 'eventmenu.goodEdit', heading: goodsInfo, place: 20 },
    { key: 'BARCODERULE', hashValue: '4', name: '条码规则', hint: '自动生成条码', drawing: barcode, state: 'eventmenu.generateBarCode', heading: goodsInfo, place: 30 },
    { key: 'GOODCLASSIFICATION', hashValue: '2', name: '商品分类', hint: '给商品归类', drawing: treeStructure, state: 'eventmenu.goodsCategory', heading: goodsInfo, place: 40 },
    { key: 'SPECLIST', hashValue: '5', name: '规格管理', hint: '颜色、尺码', drawing: swatches, state: 'eventmenu.specList', heading: goodsInfo, place: 50, entranceHide: () => !setting('skuEnable') },
  ],
} satisfies Room
