/*
 * Lists the screens of this room by state name, each with a function that imports its component
 * only when called. The three frame screens share one host and differ only in their flags.
 */
import type { Right } from '@/foundation/core/constants/rights'
import type { Room } from '@/foundation/platform'
import { findContactImport } from './contactImport/findContactImport'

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
      // The right depends on the kind of import, so it is looked up from the `type` parameter; an
      // unknown type yields none.
      right: ({ type }): Right | undefined => findContactImport(type)?.right,
    },
    // The terms and the privacy policy are read before signing in.
    'eventmenu.commonIFrame': { ...frameHost, isOpen: true },
    'eventmenu.subCommonIFrame': { ...frameHost, isKept: true },
    'eventmenu.businessCommunity': frameHost,
  },
} satisfies Room
