import { diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'

import { ServerConfig } from '@/foundation/core/serverConfig'

const onCloud = (path: string) => ServerConfig.cloudServer + path

const SMS_TYPE = 'outStoreTips'
const STORE_OUT = 9

export const sendStoreOutSms = (targetName: string, cellphone: string) =>
  diraServices.fullPathHttpPost<Envelope>(
    onCloud('/push/mss/sms/zel/sendSms.ac'),
    {},
    { params: { paramJson: JSON.stringify({ type: SMS_TYPE, targetName, cellphone }) } },
  )

/** Whether the client follows the official account, and whether it tells her of store-outs. */
export async function getPushFlags(clientId: number) {
  const reply = await diraServices.fullPathHttpPost<
    Envelope<Sent<Record<'subscribe' | 'openPushEvent', boolean>> | null>
  >(onCloud('/push/wechat/zel/componentPushEventConfig/config/isOpenPushByEvent.ac'), undefined, {
    params: { businessType: STORE_OUT, clientId },
    ignoreError: true,
  })
  return reply.object
}
