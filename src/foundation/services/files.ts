import { device } from '@/foundation/core/device'
import { RequestError } from '@/foundation/core/http'
import { pluginMessage, pluginProxy } from '@/foundation/plugins'

export interface SavedFile {
  address: string
  type: string
}

/** The name comes from the shop's records, and may not reach outside the folder. */
export const safeFileName = (name: string) => name.replace(/[\s\\/:*?"'<>|#`%]/g, '_')

/** Writes into the app's folder, or in a browser downloads. `name` includes the extension. */
export async function saveFile(name: string, content: Blob): Promise<SavedFile> {
  const folder = device.platform === 'ios' ? 'documents' : 'externalData'
  try {
    const address = await pluginProxy.files.write(folder, safeFileName(name), content)
    return { address, type: content.type }
  } catch (error) {
    const reason = pluginMessage(error) || '请检查手机的存储空间'
    throw new RequestError('refused', { message: `文件保存失败：${reason}` })
  }
}

/** Opens the file in the phone's viewer, and answers whether there is one for its type. */
export async function openFile({ address, type }: SavedFile): Promise<boolean> {
  try {
    await pluginProxy.files.open(address, type)
    return true
  } catch {
    return false
  }
}
