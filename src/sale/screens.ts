/*
 * Registers the sale editor and the picture upload as screens whose components load on first use,
 * and declares the parameters of each so that navigation to them is type-checked. The upload is
 * marked as needing parameters, while the editor is not.
 */
import type { Screens } from '@/platform'
import type { CopyOrder, PictureAttachment, SaleClient } from './types'

export interface SaleEditParams {
  /** A saved draft, or with `isOrderEdit` a sold order. */
  ordersSn?: string
  isOrderEdit?: boolean
  orderIndustryType?: number
  /** What a new order starts with. */
  copyOrder?: CopyOrder
  saleClient?: SaleClient
  goodsId?: number
}

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.saleEdit': SaleEditParams
    'eventmenu.saleUploadPicture': PictureAttachment
  }
}

export const saleScreens = {
  'eventmenu.saleEdit': {
    load: () => import('./saleEdit/SaleEdit.vue'),
    right: 'wholesaleOrderEdit',
  },
  'eventmenu.saleUploadPicture': {
    load: () => import('./uploadPicture/SaleUploadPicture.vue'),
    needsParams: true,
  },
} satisfies Screens
