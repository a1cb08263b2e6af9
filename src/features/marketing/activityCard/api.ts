import { diraServices, StatusCode, unlessFailed, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { AssistantInfo } from './types'

const BLANK: AssistantInfo = {
  ...{ isReceiveMemberCard: false, lastBusinessTime: null, contactImg: '' },
  ...{ clientName: '', balance: 0, score: 0, couponCount: 0 },
}

/** Nothing when it cannot be read: the card then shows what it has. */
export async function getActivityAssistantInfo(clientId: number) {
  const reply = await unlessFailed(
    diraServices.post<Envelope<Sent<AssistantInfo> | null>>(
      '/admin/inner/client/getActivityAssistantInfo.ac',
      undefined,
      { params: { clientId }, ignoreError: true },
    ),
  )
  return reply?.statusCode === StatusCode.success ? filled(BLANK, reply.object) : undefined
}
