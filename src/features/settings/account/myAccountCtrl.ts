/*
 * Supplies the account screen with the user's record and the actions on it. The record is loaded
 * again once `ownAccount` is marked stale, which saving her details does.
 */
import { AppContext } from '@/foundation/core/appContext'
import { checkRight, go, useLoad, useScreen } from '@/foundation/platform'
import { viewPictures } from '@/foundation/services'
import { isGestureLockOn } from '@/foundation/session/gesture/lockStore'
import { getOwnAccount } from './api'
import { companyLogo } from './companyLogo'

export function useMyAccount() {
  const account = useLoad(getOwnAccount)
  useScreen().onStale('ownAccount', account.reload)

  return {
    account,
    // A function, so each call reads the company as it is then.
    company: () => AppContext.mainCompany,
    showLogo: () => viewPictures({ urls: [companyLogo()] }),
    gotoCompanyConfig: () =>
      checkRight('companyConfig', { toast: '没有修改公司信息的权限' }) &&
      go('eventmenu.companyConfig', { pageType: 'company' }),
    // One entry switches the lock both ways: "clear" while it is on, "set" while it is off.
    openGesturePwd: () => go('gestureLock', { type: isGestureLockOn() ? 'clear' : 'set' }),
    resetGesturePwd: () => go('gestureLock', { type: 'reset' }),
  }
}
