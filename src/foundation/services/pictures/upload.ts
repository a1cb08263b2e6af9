import {
  accepted,
  diraServices,
  type Envelope,
  isRequestFailure,
  RequestError,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { excludeSpecial } from '@/foundation/core/text/texts'
import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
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

/** Nothing is wrong with the picture: the line is down, or something else than the back end answers. */
const lackedAnswer = ({ kind, status }: RequestError) =>
  kind === 'noReply' || kind === 'badReply' || status >= 500

const confirmRetry = (count: number) =>
  showConfirm(`${count}张图片没有上传成功。请检查网络后重试，取消后需要重新添加。`, {
    buttons: ['取消', '重试'],
  })

/**
 * Uploads one after another, and answers those that arrived, in their order. Those that met no answer
 * can be sent again as soon as the line is back. The user is told how it went.
 */
export async function uploadPictures(
  addresses: string[],
  module: string,
  { observer, maxMegabytes = MAX_MEGABYTES, goodsId }: UploadOptions = {},
) {
  const outcomes: (LibraryPicture | RequestError)[] = []
  const pictures = await withSpinner(
    Promise.all(addresses.map((address) => quietly(pluginProxy.files.read(address)))),
  )
  const isSmall = ({ size }: Blob) => size <= bytesOf(maxMegabytes)
  // The space is checked once for all, so that the user is asked once.
  const size = pictures.reduce(
    (sum, picture) => sum + (picture && isSmall(picture) ? picture.size : 0),
    0,
  )
  if (size > 0 && !(await mayUpload({ size }))) return []

  function uploadOne(picture: Blob | undefined, fileName: string) {
    if (!picture) throw refusal('图片读取失败，请重新选择')
    if (!isSmall(picture)) {
      observer?.onTooLarge()
      throw refusal(tooLarge(maxMegabytes))
    }
    observer?.onFormRequest(`${UPLOAD_FORM}?module=${module}&fileName=${fileName}`)
    return send(picture, fileName, module, goodsId)
  }

  async function uploadEach(
    places: number[],
    report?: (fraction: number, text: string) => void,
  ): Promise<void> {
    for (const [done, place] of places.entries()) {
      report?.(done / places.length, `正在上传中${done + 1}/${places.length} ...`)
      const fileName = fileNameOf(addresses[place] ?? '')
      observer?.onStart({ addresses, done: place, fileName })
      try {
        outcomes[place] = await uploadOne(pictures[place], fileName)
      } catch (error) {
        if (!isRequestFailure(error)) throw error
        outcomes[place] = error
      }
    }
  }

  /** Answers how many the user has given up. */
  async function uploadAll(places: number[]): Promise<number> {
    await (places.length > 1
      ? withProgress('正在上传高清原图，请等待...', (report) => uploadEach(places, report))
      : withSpinner(uploadEach(places)))
    const open = places.filter((place) => {
      const outcome = outcomes[place]
      return outcome instanceof RequestError && lackedAnswer(outcome)
    })
    const triesAgain = open.length > 0 && (await confirmRetry(open.length))
    return triesAgain ? uploadAll(open) : open.length
  }

  if (addresses.length === 0) return []
  const givenUp = await uploadAll([...addresses.keys()])
  const uploaded = outcomes.flatMap((outcome) => (outcome instanceof RequestError ? [] : outcome))
  const failures = outcomes.flatMap((outcome) => (outcome instanceof RequestError ? outcome : []))
  if (addresses.length > 1) {
    const large = failures.filter((failure) => failure.message === tooLarge(maxMegabytes)).length
    const counts = { uploaded: uploaded.length, failed: failures.length, large }
    toastShow(summaryOf(counts))
    observer?.onBatchEnd(counts)
  } else if (failures[0] && givenUp === 0) {
    toastShow(failures[0].message)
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
