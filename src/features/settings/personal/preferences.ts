import { isSwitchedOn } from '@/foundation/core/commonDataInterface/configValue'
import type { BusinessConfig } from '@/foundation/core/serverConfig'
import { usualShareType } from '@/features/sales/rules/sharing/shareWay'

/** The personal settings as the screen shows them, with what a missing one counts as. */
export function preferencesOf(stored: BusinessConfig, userCreateTime?: number) {
  return {
    orderShareType: stored.orderShareType || usualShareType(userCreateTime),
    shareElectronicTicket: stored.shareElectronicTicket || 'common',
    wxaType: stored.wxaType || 'wxaType',
    defaultKeyBoard: Number(stored.defaultKeyBoard) === 2 ? 2 : 1,
    pictureQuality: Number(stored.pictureQuality) || 1,
    downPictureQuality: Number(stored.downPictureQuality) || 1,
    defaultPaymentAPP: Number(stored.defaultPaymentAPP) || 1,
    zeroPaid: isSwitchedOn(stored.zeroPaid),
    defaultLastPrice: isSwitchedOn(stored.defaultLastPrice),
    lowerToClearLastPrice: isSwitchedOn(stored.lowerToClearLastPrice),
    higherToClearLastPrice: isSwitchedOn(stored.higherToClearLastPrice),
    defaultSupplierLastPrice: isSwitchedOn(stored.defaultSupplierLastPrice),
    scanOrderSetQuantityPrice: isSwitchedOn(stored.scanOrderSetQuantityPrice),
    defaultPackageUsed: isSwitchedOn(stored.defaultPackageUsed),
    showGoodsImg: isSwitchedOn(stored.showGoodsImg),
  }
}

export type Preferences = ReturnType<typeof preferencesOf>

/** The members that differ from those before. */
export function changedFrom<Values extends object>(before: Values, after: Values) {
  const changed = Object.entries(after).filter(
    ([key, value]) => value !== before[key as keyof Values],
  )
  return Object.fromEntries(changed) as Partial<Values>
}

/**
 * A mini program that she has chosen in only one of the two rows holds for the other, too. But the two defaults,
 * "common" and "wxaType", stay side by side.
 */
function withChosenProgram(before: Preferences, after: Preferences): Preferences {
  const { shareElectronicTicket, wxaType } = changedFrom(before, after)
  const chosen = shareElectronicTicket ?? wxaType
  const isForBoth = chosen === 'deposit' || (chosen === 'common' && after.wxaType !== 'wxaType')
  const isChosenTwice = shareElectronicTicket && wxaType
  if (!isForBoth || isChosenTwice || after.shareElectronicTicket === 'web') return after
  return { ...after, shareElectronicTicket: chosen, wxaType: chosen }
}

/**
 * What a save of this screen sends. The way to share orders follows from three settings together, and one that
 * was never stored counts for something else there than it shows here. So they are stored together, unless
 * the user sees only the first.
 */
export function changedPreferences(
  before: Preferences,
  entered: Preferences,
): Partial<Preferences> {
  const after = withChosenProgram(before, entered)
  const changed = changedFrom(before, after)
  const { orderShareType, shareElectronicTicket, wxaType } = after
  const sharing = { orderShareType, shareElectronicTicket, wxaType }
  const isSharingChanged = Object.keys(sharing).some((key) => key in changed)
  return isSharingChanged && orderShareType !== 'shareTavrel' ? { ...changed, ...sharing } : changed
}

/** A switch is stored as 1 or 0. */
export const toStored = (changes: Partial<Preferences>): BusinessConfig =>
  Object.fromEntries(
    Object.entries(changes).map(([key, value]) => [
      key,
      typeof value === 'boolean' ? Number(value) : value,
    ]),
  )
