import {
  accepted,
  diraServices,
  type Envelope,
  isRequestFailure,
  RequestError,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { excludeSpecial } from '@/foundation/core/text/texts'
import { toastShow, withSpinner } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { showActions } from '@/foundation/widgets'
import { withProgress } from '../progress/progress'
import { cleanupPictures, getPicturesInImagePicker, startCamera } from './camera'
import { mayUpload } from './storageSpace'
import type {
  LibraryPicture,
  PictureSource,
  UploadCounts,
  UploadForm,
  UploadObserver,
} from './types'

const MAX_MEGABYTES = 10
const bytesOf = (megabytes: number) => megabytes * 1024 * 1024
const tooLarge = (megabytes: number) => `图片大小不能大于${megabytes}M`
const UPLOAD_TIMEOUT_MS = 120_000
const UPLOAD_FORM = '/admin/file/img/getUploadUrl.ac'
const QUIET = { ignoreError: true }

const refusal = (message: string) => new RequestError('refused', { message })

function formWith(form: Sent<UploadForm>, picture: Blob, fileName: string): FormData {
  const fields = {
    policy: form.policy,
    OSSAccessKeyId: form.accessid,
    success_action_status: '200',
    callback: form.callback,
    signature: form.signature,
    key: form.storeName,
  }
  const body = new FormData()
  for (const [name, value] of Object.entries(fields)) if (value) body.append(name, value)
  // The store reads no field that comes after the file.
  body.append('file', new Blob([picture], { type: 'image/jpeg' }), fileName)
  return body
}

function fileNameOf(address: string): string {
  return `${excludeSpecial(address.slice(address.lastIndexOf('/') + 1)).slice(-60)}.jpg`
}

/** Puts a picture that the app has drawn into the library. A stop for lack of space is not shown again. */
export async function uploadPictureFile(picture: Blob, fileName: string, module: string) {
  if (picture.size > bytesOf(MAX_MEGABYTES)) throw refusal(tooLarge(MAX_MEGABYTES))
  if (!(await mayUpload(picture))) throw new RequestError('dropped')
  return send(picture, fileName, module)
}

async function sendWith<Answer>(
  sent: Sent<UploadForm> | null | undefined,
  picture: Blob,
  fileName: string,
) {
  const { host, ...form } = sent ?? {}
  if (!host) throw new RequestError('badReply')
  const options = { ...QUIET, timeout: UPLOAD_TIMEOUT_MS }
  const body = formWith(form, picture, fileName)
  return accepted(await diraServices.fullPathHttpPost<Envelope<Answer>>(host, body, options))
}

/** `module` says what the picture is for, such as "goodsAlbum". */
async function send(picture: Blob, fileName: string, module: string, goodsId?: number) {
  const params = { module, fileName, goodsId }
  const form = await diraServices.post<Envelope<UploadForm>>(UPLOAD_FORM, undefined, {
    ...QUIET,
    params,
  })
  const stored = await sendWith<LibraryPicture>(accepted(form), picture, fileName)
  if (!stored?.id) throw new RequestError('badReply')
  return filled<LibraryPicture>({ id: stored.id, url: '' }, stored)
}

const UPLOAD_FAILED = '图片上传失败！'

/**
 * Sends one picked picture to a place outside the library, whose leave `askForForm` gets. Answers
 * what the back end says of it, or nothing when it did not arrive, which the user has been told.
 */
export async function uploadOutsideLibrary<Answer>(
  address: string,
  askForForm: (fileName: string) => Promise<Sent<Envelope<UploadForm>>>,
  { maxMegabytes, tooLargeForStore }: { maxMegabytes: number; tooLargeForStore: string },
) {
  async function upload() {
    const picture = await quietly(pluginProxy.files.read(address))
    if (!picture) throw refusal(UPLOAD_FAILED)
    if (picture.size > bytesOf(maxMegabytes)) throw refusal(tooLarge(maxMegabytes))
    const fileName = fileNameOf(address)
    try {
      return await sendWith<Answer>(accepted(await askForForm(fileName)), picture, fileName)
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      throw refusal(error.status === 413 ? tooLargeForStore : UPLOAD_FAILED)
    }
  }

  try {
    return await withSpinner(upload())
  } catch (error) {
    if (!isRequestFailure(error)) throw error
    toastShow(error.message)
    return undefined
  } finally {
    void cleanupPictures()
  }
}

function summaryOf({ uploaded, failed, large }: UploadCounts): string {
  const parts = [
    `图片上传成功:${uploaded}张`,
    failed > 0 && `，上传失败:${failed}张`,
    large > 0 && `，其中${large}张图片大于10M`,
  ]
  return `${parts.filter(Boolean).join('')}。`
}

interface UploadOptions {
  observer?: UploadObserver
  maxMegabytes?: number
  /** The goods of the micro-shop for which the picture is. */
  goodsId?: number
}

/** Uploads one after another, tells the user how it went, and answers those that arrived. */
export async function uploadPictures(
  addresses: string[],
  module: string,
  { observer, maxMegabytes = MAX_MEGABYTES, goodsId }: UploadOptions = {},
) {
  const uploaded: LibraryPicture[] = []
  const failures: RequestError[] = []
  const pictures = await withSpinner(
    Promise.all(addresses.map((address) => quietly(pluginProxy.files.read(address)))),
  )
  const isSmall = ({ size }: Blob) => size <= bytesOf(maxMegabytes)
  // The space is checked once for all, so that the user is asked once.
  const size = pictures.reduce(
    (sum, picture) => sum + (picture && isSmall(picture) ? picture.size : 0),
    0,
  )
  if (size > 0 && !(await mayUpload({ size }))) return uploaded

  function uploadOne(picture: Blob | undefined, fileName: string) {
    if (!picture) throw refusal('图片读取失败，请重新选择')
    if (!isSmall(picture)) {
      observer?.onTooLarge()
      throw refusal(tooLarge(maxMegabytes))
    }
    observer?.onFormRequest(`${UPLOAD_FORM}?module=${module}&fileName=${fileName}`)
    return send(picture, fileName, module, goodsId)
  }

  async function uploadAll(report?: (fraction: number, text: string) => void) {
    for (const [done, address] of addresses.entries()) {
      report?.(done / addresses.length, `正在上传中${done + 1}/${addresses.length} ...`)
      observer?.onStart({ addresses, done, fileName: fileNameOf(address) })
      try {
        uploaded.push(await uploadOne(pictures[done], fileNameOf(address)))
      } catch (error) {
        if (!isRequestFailure(error)) throw error
        failures.push(error)
      }
    }
  }

  if (addresses.length > 1) {
    await withProgress('正在上传高清原图，请等待...', uploadAll)
    const large = failures.filter((failure) => failure.message === tooLarge(maxMegabytes)).length
    const counts = { uploaded: uploaded.length, failed: failures.length, large }
    toastShow(summaryOf(counts))
    observer?.onBatchEnd(counts)
  } else {
    await withSpinner(uploadAll())
    if (failures[0]) toastShow(failures[0].message)
  }
  return uploaded
}

function webLinkOf(link: string): string | undefined {
  try {
    const { protocol, href } = new URL(link, location.href)
    return /^https?:$/.test(protocol) ? href : undefined
  } catch {
    return undefined
  }
}

/** Copies pictures from the web into the library. A link never reaches the phone's own files. */
export function uploadOutsidePictures(links: string[], module: string) {
  return uploadPictures(
    links.flatMap((link) => webLinkOf(link) ?? []),
    module,
  )
}

async function askForSource(
  albumText = '从相册中选择',
  cameraText = '拍 照',
): Promise<PictureSource | undefined> {
  const choices = [
    { text: cameraText, source: 'camera' },
    { text: albumText, source: 'album' },
  ] as const
  return (await showActions([...choices], { title: '添加图片' }))?.source
}

/**
 * Lets the user take a photo or pick up to `max` pictures, and uploads them. Without a `source` she
 * is asked for one. It answers those that arrived; of the others she has been told.
 */
export async function addPictures(
  options: UploadOptions & {
    module: string
    max?: number
    source?: PictureSource
    albumText?: string
    cameraText?: string
  },
): Promise<LibraryPicture[]> {
  const { module, max = 9 } = options
  if (max < 1) return []
  const source =
    options.source ??
    (isShowScannerMode() ? 'album' : await askForSource(options.albumText, options.cameraText))
  if (!source) return []
  const picked =
    source === 'camera'
      ? [await startCamera()].flatMap((photo) => photo ?? [])
      : await getPicturesInImagePicker({ maximumImagesCount: max })
  return uploadPictures(picked, module, options).finally(cleanupPictures)
}
