import { defineWindow } from '@/foundation/platform'

export { copyText } from './clipboard'
export { findContacts, pickContact, type PhoneContact } from './contacts'
export { openFile, saveFile, type SavedFile } from './files'
export { checkPermission } from './permissions'
export { saveImageToAlbum } from './pictures/album'
export { default as PictureThumbnail } from './pictures/PictureThumbnail.vue'
export type { LibraryPicture, PictureSource, ViewedItem, ViewerAction } from './pictures/types'
export { addPictures, uploadOutsidePictures, uploadPictures } from './pictures/upload'
export { withProgress } from './progress/progress'
export { canScanContinuously, scanCode } from './scanning/cameraScanner'
export { default as ScanCamera } from './scanning/ScanCamera.vue'
export { deliverCode, type ReadCode } from './scanning/codeReceivers'
export { useCodesFirst, useEarlyCodes } from './scanning/useCodesFirst'
export { useIsOnTop } from './scanning/useIsOnTop'
export { useScanner } from './scanning/useScanner'
export { socialsharing, SOCIALSHARINGTYPE } from './sharing/share'
export { mediaPlayerInStore } from './sounds/sounds'
export { useSummary } from './useSummary'

/** Shows pictures and videos on the whole screen, to swipe through, zoom and save. */
export const viewPictures = defineWindow(() => import('./pictures/PictureViewer.vue'))
