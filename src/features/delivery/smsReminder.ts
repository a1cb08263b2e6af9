import { diraServices, type Envelope, unlessFailed } from '@/foundation/core/http'
import { isOn } from '@/foundation/core/numbers/flags'
import { ServerConfig } from '@/foundation/core/serverConfig'

interface SmsConfig {
  type: string
  state: number
  templateContent: string
}

/** What clients are told of their goods: that they have left, and who carries them. */
type Reminder = 'outStoreTips' | 'logisticsWarn'

/**
 * Reads the company's message with "xx" for its blanks, or nothing while it is switched off. When the
 * cloud does not tell, what this screen has read before holds.
 */
export function createSmsPreview(reminder: Reminder): () => Promise<string | undefined> {
  let preview: string | undefined
  return async () => {
    const reply = await unlessFailed(
      diraServices.fullPathPostEncode<Envelope<SmsConfig[]>>(
        `${ServerConfig.cloudServer}/push/mss/sms/zel/getSmConfigList.ac`,
        {},
        { ignoreError: true },
      ),
    )
    const configs = reply?.object?.filter(({ type }) => type === reminder) ?? []
    if (configs.length === 0) return preview
    const used = configs.find(({ state }) => isOn(state))
    preview = used && (used.templateContent ?? '').replace(/\$\{[a-zA-Z]*\}/g, 'xx')
    return preview
  }
}
