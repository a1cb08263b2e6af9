import { findScreen } from '@/foundation/platform'
import { goBrdShopPage } from '@/foundation/services/links/destinations'
import type { MenuEntry } from '@/foundation/session/menu'

/** The tap of a figure that leads into the micro-shop. None while this version lacks the screen. */
export const shopTap = (entry: MenuEntry, orderStatus?: number) =>
  findScreen(entry.state) && (() => goBrdShopPage(entry, orderStatus))
