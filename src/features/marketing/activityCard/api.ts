import { diraServices, StatusCode, unlessFailed, type Envelope } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { AssistantInfo } from './types'

/** Nothing when it cannot be read: the card then shows what it has. */
export async function getActivityAssistantInfo(clientId: number) {
  const reply = await unlessFailed(
    diraServices.post<Envelope<AssistantInfo>>(
      '/admin/inner/client/getActivityAssistantInfo.ac',
      undefined,
      { params: { clientId }, ignoreError: true },
    ),
  )
  if (reply?.statusCode !== StatusCode.success) return undefined
  return filled<AssistantInfo>({ clientName: '', contactImg: '' }, reply.object)
}
