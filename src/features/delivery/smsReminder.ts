import { diraServices, type Envelope, unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'

interface SmsConfig {
  type: string
  state: number
  templateContent: string
}

/** What clients are told of their goods: that they have left, and who carries them. */
type Reminder = 'outStoreTips' | 'logisticsWarn'

/** The company's message with "xx" for its blanks, or nothing while it is switched off. */
export async function getSmsPreview(reminder: Reminder): Promise<string | undefined> {
  const reply = await unlessFailed(
    diraServices.fullPathPostEncode<Envelope<SmsConfig[]>>(
      `${ServerConfig.cloudServer}/push/mss/sms/zel/getSmConfigList.ac`,
      {},
      { ignoreError: true },
    ),
  )
  const config = reply?.object?.find(({ type, state }) => type === reminder && state === 1)
  return config && (config.templateContent ?? '').replace(/\$\{[a-zA-Z]*\}/g, 'xx')
}
