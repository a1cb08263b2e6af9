import { shallowRef } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { diraServices, StatusCode, type Envelope, unlessFailed } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { currentState, go } from '@/foundation/platform'
import { openServicIM } from '@/foundation/services/links/customerService'
import { openLink } from '@/foundation/services/links/links'
import { dial } from '@/foundation/services/links/phoneLinks'
import { aboutConfig } from './aboutConfig'
import type { Consultant } from './types'

export const myCounselorInfo = shallowRef<Consultant>({})
onSessionEnd(() => (myCounselorInfo.value = {}))

/** A failure leaves the record as it was. So does a reply without one, unless `otherwise` is given. */
export async function getMyCounselorInfo(otherwise?: Consultant): Promise<void> {
  const reply = await unlessFailed(
    diraServices.fullPathHttpPost<Envelope<Consultant | null>>(
      `${ServerConfig.cloudServer}/crmf/tzUser/zel/getMyCounselorInfo.ac`,
      undefined,
      { ignoreError: true },
    ),
  )
  if (reply?.statusCode === StatusCode.success && reply.object) myCounselorInfo.value = reply.object
  else if (reply && otherwise) myCounselorInfo.value = otherwise
}

/** Without a consultant's number, the call goes to the service desk. */
export function phoneMyCounselor() {
  setLog(currentState(), 'phoneMyCounselor', '拨打专属顾问手机号')
  const { jobCellphone } = myCounselorInfo.value
  return jobCellphone ? dial(jobCellphone) : openLink(aboutConfig().tel.value ?? '')
}

export const gotoMyCustomerServices = () =>
  myCounselorInfo.value.counselorName ? go('eventmenu.exclusiveConsultant') : openServicIM()
