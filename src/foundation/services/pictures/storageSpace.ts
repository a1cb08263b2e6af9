import { getUserAccResource } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope, isRequestFailure } from '@/foundation/core/http'
import { go, reportFailure, showChoice, withSpinner } from '@/foundation/platform'
import type { StorageSpace } from './types'

const STORAGE_SPACE_RESOLVE_KEY = { ERROR: 0, SUCCESS: 1, CONTINUE: 2, CANCEL: 3, VIEW: 4 } as const
const { ERROR, SUCCESS, CONTINUE, CANCEL, VIEW } = STORAGE_SPACE_RESOLVE_KEY

/** Beyond this share of her space the user is warned. */
export const NEARLY_FULL = 0.9

/** Every upload waits for this request. */
const TIMEOUT_MS = 5000

export async function getStorageSpace(): Promise<StorageSpace> {
  const reply = await diraServices.post<Envelope<Partial<StorageSpace> | null>>(
    '/admin/file/storage/getStorageSpace.ac',
    undefined,
    { ignoreError: true, timeout: TIMEOUT_MS },
  )
  const sent = accepted(reply)
  return { usedSize: sent?.usedSize ?? 0, totalSize: sent?.totalSize ?? 0 }
}

export function sizeText(bytes: number): string {
  const power = bytes < 1024 ** 2 ? 1 : bytes < 1024 ** 3 ? 2 : 3
  return `${Number((bytes / 1024 ** power).toFixed(1))}${['KB', 'MB', 'GB'][power - 1]}`
}

async function askAbout({ usedSize, totalSize }: StorageSpace, fits: boolean): Promise<number> {
  const choices = [
    { text: '取消', status: CANCEL },
    ...(fits ? [{ text: '继续上传', status: CONTINUE }] : []),
    ...(getUserAccResource('storageSpaceView') ? [{ text: '查看空间', status: VIEW }] : []),
  ]
  const advice = fits ? '用完后将不能再上传图片。' : '放不下所选的图片，请联系客服扩容。'
  const tapped = await showChoice(
    `共 ${sizeText(totalSize)}，已用 ${sizeText(usedSize)}。${advice}`,
    choices.map(({ text }) => text),
    { title: fits ? '存储空间即将用完' : '存储空间不足' },
  )
  const status = choices[tapped - 1]?.status ?? CANCEL
  if (status === VIEW) void go('eventmenu.storageSpace')
  return status
}

/** Holds a file against the company's space. Whatever the result, the user has been told. */
async function verifyStorageSpace({ size }: { size: number }): Promise<{ status: number }> {
  try {
    const space = await withSpinner(getStorageSpace())
    const needed = space.usedSize + size
    if (!space.totalSize || needed <= space.totalSize * NEARLY_FULL) return { status: SUCCESS }
    return { status: await askAbout(space, needed <= space.totalSize) }
  } catch (error) {
    // A back end that does not tell its space must not end all uploads. An unknown path may even
    // look like no network; if there really is none, the upload will say so.
    if (isRequestFailure(error)) return { status: SUCCESS }
    reportFailure(error)
    return { status: ERROR }
  }
}

export async function mayUpload(file: { size: number }): Promise<boolean> {
  const { status } = await verifyStorageSpace(file)
  return status === SUCCESS || status === CONTINUE
}
