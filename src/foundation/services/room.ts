import type { Room } from '@/foundation/platform'
import type { PictureAttachment } from './attachments/types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.scaner': Record<string, never>
    'eventmenu.saleUploadPicture': PictureAttachment
    'eventmenu.commonIFrame': { title?: string; currentUrl: string }
  }
}

export default {
  screens: {
    'eventmenu.scaner': { load: () => import('./bluetooth/pairing/BluetoothScaner.vue') },
    'eventmenu.saleUploadPicture': {
      load: () => import('./attachments/AttachedPictures.vue'),
      needsParams: true,
    },
    'eventmenu.commonIFrame': {
      load: () => import('./links/CommonIFrame.vue'),
      // The terms and the privacy policy are read before signing in.
      isOpen: true,
      needsParams: true,
    },
  },
} satisfies Room
