/*
 * Describes two screens, each with a component loaded on demand and the right it names, and adds
 * their names to the typed screen parameters.
 */
import type { Screens } from '@/platform'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.goodsCategory': object
    'eventmenu.generateBarCode': object
  }
}

export const goodDictionaryScreens = {
  'eventmenu.goodsCategory': {
    load: () => import('./categories/GoodsCategory.vue'),
    right: 'goodsManView',
  },
  'eventmenu.generateBarCode': {
    load: () => import('./barcodeRules/GenerateBarCode.vue'),
    right: 'barcodeConfigView',
  },
} satisfies Screens
