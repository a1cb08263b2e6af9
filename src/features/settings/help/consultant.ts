import { shallowRef } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { diraServices, StatusCode, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { go } from '@/foundation/platform'
import { quietly } from '@/foundation/plugins'
import { openServicIM } from '@/foundation/services/links/customerService'
import type { Consultant } from './types'

export const myCounselorInfo = shallowRef<Consultant>({})
onSessionEnd(() => (myCounselorInfo.value = {}))

/** A failure leaves the record as it was. */
export async function getMyCounselorInfo(): Promise<void> {
  const reply = await quietly(
    diraServices.fullPathHttpPost<Envelope<Consultant | null>>(
      `${ServerConfig.cloudServer}/crmf/tzUser/zel/getMyCounselorInfo.ac`,
      undefined,
      { ignoreError: true },
    ),
  )
  if (reply?.statusCode === StatusCode.success && reply.object) myCounselorInfo.value = reply.object
}

export const gotoMyCustomerServices = () =>
  myCounselorInfo.value.counselorName ? go('eventmenu.exclusiveConsultant') : openServicIM()
