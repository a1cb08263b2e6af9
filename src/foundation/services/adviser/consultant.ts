import { shallowRef } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { diraServices, StatusCode, type Envelope, unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'

/** The member of the maker's staff who looks after this user. */
export interface Consultant {
  counselorName?: string | null
  jobWechat?: string | null
  jobCellphone?: string | null
}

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
