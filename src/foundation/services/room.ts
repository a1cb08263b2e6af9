import type { Right } from '@/foundation/core/constants/rights'
import type { Room } from '@/foundation/platform'
import type { PictureAttachment } from './attachments/types'
import { findContactImport } from './contactImport/findContactImport'
import type { ContactImport } from './contactImport/types'
import type { FrameActions } from './links/frameMessages'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.scaner': Record<string, never>
    'eventmenu.saleUploadPicture': PictureAttachment
    'eventmenu.pickFromContact': { type?: ContactImport['type'] }
    'eventmenu.commonIFrame': FramedPage
    'eventmenu.subCommonIFrame': FramedPage
    'eventmenu.businessCommunity': FramedPage
  }
}

export interface FramedPage {
  title?: string
  currentUrl: string
  /** What a share of the page shows beside its title. */
  description?: string
  shareImgUrl?: string
  /** What the page may ask of its opener, as long as the frame shows that page's own site. */
  actions?: FrameActions
}

const frameHost = { load: () => import('./links/CommonIFrame.vue'), needsParams: true } as const

export default {
  screens: {
    'eventmenu.scaner': { load: () => import('./bluetooth/pairing/BluetoothScaner.vue') },
    'eventmenu.saleUploadPicture': {
      load: () => import('./attachments/AttachedPictures.vue'),
      needsParams: true,
    },
    'eventmenu.pickFromContact': {
      load: () => import('./contactImport/PickFromContact.vue'),
      right: ({ type }): Right | undefined => findContactImport(type)?.right,
    },
    // The terms and the privacy policy are read before signing in.
    'eventmenu.commonIFrame': { ...frameHost, isOpen: true },
    'eventmenu.subCommonIFrame': { ...frameHost, isKept: true },
    'eventmenu.businessCommunity': frameHost,
  },
} satisfies Room
