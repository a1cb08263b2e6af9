import type { Room } from '@/foundation/platform'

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
} satisfies Room
