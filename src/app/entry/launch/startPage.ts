import { AppContext } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope, unlessFailed } from '@/foundation/core/http'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { base64OfBlob } from '@/foundation/plugins/base64'
import { getListPictureUrl } from '@/foundation/services/pictures/addresses'
import { startPicture } from '@/foundation/session/storageService'
import { showFullPicture } from './showFullPicture'

const PICTURE_HEIGHT = 1600
/** Unsaved orders live in the same small store, and matter more. */
const LARGEST_KEPT = 1_000_000

/** The picture's address; empty when the company has none. */
async function getStartPageImgUrl(): Promise<string> {
  const reply = await diraServices.post<Envelope<{ configValue?: string | null } | null>>(
    '/admin/system/companyConfig/getStartPageImgUrl.ac',
    undefined,
    { ignoreError: true },
  )
  return accepted(reply)?.configValue ?? ''
}

/** Keeps the company's start picture on the device, where the next start finds it at once. Gives it as Base64. */
export async function saveStartPagePhoto(): Promise<string> {
  const cid = AppContext.mainUserConfig?.cid
  const url = await unlessFailed(getStartPageImgUrl())
  if (url === undefined) return ''
  const picture =
    url && (await quietly(pluginProxy.files.read(getListPictureUrl(url, PICTURE_HEIGHT))))
  const base64 = picture ? await base64OfBlob(picture) : ''
  if (cid !== AppContext.mainUserConfig?.cid) return ''
  startPicture.value = base64.length > LARGEST_KEPT ? '' : base64
  return base64
}

export async function openStartPage(base64: string): Promise<void> {
  await showFullPicture({ url: `data:image/png;base64,${base64}`, label: '启动页' })
}
