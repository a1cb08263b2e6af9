import { defineWindow } from '@/foundation/platform'

/** Shows a record of the public barcode base, and answers what the user wants to import of it. */
export const showBarcodeInfo = defineWindow(
  () => import('../goodsEdit/codes/BarcodeInfoWindow.vue'),
)
