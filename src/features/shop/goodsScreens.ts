/*
 * Registers the screens for shop goods and freight under their route names, each with the right it
 * asks for. The components are imported by functions, so their code is loaded on demand. The
 * satisfies check tests the entries against Screens yet keeps the exact names for the types.
 */
import type { Screens } from '@/foundation/platform'

/** The micro-shop's goods and what their delivery costs. */
export const goodsScreens = {
  'eventmenu.brdGoodsList': {
    load: () => import('./goodsList/ShopGoodsList.vue'),
    right: 'commodityManView',
  },
  'eventmenu.brdGoodsEdit': {
    load: () => import('./goodsEdit/ShopGoodsEdit.vue'),
    right: 'commodityManView',
    needsParams: true,
  },
  'eventmenu.brdGoodsVideoBind': {
    load: () => import('./goodsVideo/VideoBind.vue'),
    right: 'commodityManEdit',
    needsParams: true,
  },
  'eventmenu.brdShippingSet': {
    load: () => import('./freight/FreightSettings.vue'),
    right: 'freightConfig',
  },
  'eventmenu.brdFreightgEdit': {
    load: () => import('./freight/FreightEdit.vue'),
    right: 'freightConfig',
  },
} satisfies Screens
