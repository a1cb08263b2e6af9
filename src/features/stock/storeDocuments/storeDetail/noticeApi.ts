import { diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'

import { ServerConfig } from '@/foundation/core/serverConfig'

const onCloud = (path: string) => ServerConfig.cloudServer + path

const SMS_TYPE = 'outStoreTips'
const STORE_OUT = 9

type SmsConfig = Sent<{ type: string; state: number; templateContent: string }>

/** The company's message with "xx" for its blanks, or nothing while it is switched off. */
export async function getSmsPreview(): Promise<string | undefined> {
  const reply = await diraServices.fullPathPostEncode<Envelope<SmsConfig[] | null>>(
    onCloud('/push/mss/sms/zel/getSmConfigList.ac'),
    {},
    { ignoreError: true },
  )
  const config = reply.object?.find(({ type, state }) => type === SMS_TYPE && state === 1)
  return config && (config.templateContent ?? '').replace(/\$\{[a-zA-Z]*\}/g, 'xx')
}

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
