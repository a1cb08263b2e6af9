import { ServerConfig } from '@/foundation/core/serverConfig'
import { loadAreas } from '@/foundation/core/places/areas'
import { defineWindow, toastShow } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { parseAddress, type ParsedAddress } from './parseAddress'

/** The clipboard may hold a whole document. */
const MAX_ADDRESS_LENGTH = 200

export async function parsePastedText(text: string): Promise<ParsedAddress> {
  const words = ServerConfig.commonConfig.intelligenceClipBoardPaste
  return parseAddress(text.slice(0, MAX_ADDRESS_LENGTH), await loadAreas(), words)
}

/** The address on the clipboard in its parts, with the pasted text as `key`. */
export async function intelligenceClipBoardPaste(): Promise<
  (ParsedAddress & { key: string }) | undefined
> {
  const key = (await quietly(pluginProxy.clipboard.paste()))?.trim()
  if (!key) {
    toastShow('请复制收件地址再粘贴，会自动拆解收件人姓名、电话、地址信息。')
    return undefined
  }
  return { key, ...(await parsePastedText(key)) }
}

const openPastedAddress = defineWindow(() => import('./PastedAddress.vue'))

/** The same, once the user has seen and confirmed what was read. */
export async function confirmPastedAddress(labels?: { name: string; phone: string }) {
  const pasted = await intelligenceClipBoardPaste()
  return pasted && openPastedAddress({ pasted, labels })
}
