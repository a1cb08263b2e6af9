import { Menu } from '@/foundation/session/menu'
import { setting } from './settings'

export function hideUnusedEntrances(): void {
  // Picking from pending orders is for companies that keep no store-out documents.
  Menu.STOREOUTSALELIST.entranceHide = !setting('pickingWhiteList') || setting('woutOrWinStore')
  Menu.SPECLIST.entranceHide = !setting('skuEnable')
}
