/*
 * Leads the user to a person who can help, the own consultant if known and the general service
 * otherwise. Both functions read the shared `myCounselorInfo` as it stands and do not load it
 * themselves.
 */
import { setLog } from '@/foundation/core/log'
import { currentState, go } from '@/foundation/platform'
import { myCounselorInfo } from '@/foundation/services/adviser/consultant'
import { openServicIM } from '@/foundation/services/links/customerService'
import { openLink } from '@/foundation/services/links/links'
import { dial } from '@/foundation/services/links/phoneLinks'
import { aboutConfig } from './aboutConfig'

export { getMyCounselorInfo, myCounselorInfo } from '@/foundation/services/adviser/consultant'

/** Without a consultant's number, the call goes to the service desk. */
export function phoneMyCounselor() {
  setLog(currentState(), 'phoneMyCounselor', '拨打专属顾问手机号')
  const { jobCellphone } = myCounselorInfo.value
  return jobCellphone ? dial(jobCellphone) : openLink(aboutConfig().tel.value ?? '')
}

/**
 * The name decides here, not the number: a consultant with a name but no number still gets the
 * screen, while `phoneMyCounselor` would call the service desk.
 */
export const gotoMyCustomerServices = () =>
  myCounselorInfo.value.counselorName ? go('eventmenu.exclusiveConsultant') : openServicIM()
