import { cameraHost } from '@/foundation/core/domains'

export type Definition = 'live' | 'hd.live'

export const DEFINITIONS: { value: Definition; text: string }[] = [
  { value: 'live', text: '流畅' },
  { value: 'hd.live', text: '高清' },
]

/** What the native player opens: the live picture, or with a day (eight digits) its recording. */
export function playAddress(
  serialNo: string,
  { definition, day }: { definition: Definition; day?: string },
) {
  const stream = day ? `rec?begin=${day}` : definition
  return `ezopen://${cameraHost}/${serialNo}/1.${stream}`
}

export interface CameraDraft {
  deviceName: string
  serialNo: string
  validateCode: string
}

/** What keeps a camera from being saved. Only a new one brings numbers of its own. */
export function cameraProblem(
  { deviceName, serialNo, validateCode }: CameraDraft,
  others?: readonly { serialNo: string }[],
): string | undefined {
  if (!deviceName) return '请检查设备名称'
  if (!others) return undefined
  if (!/^\d{9}$/.test(serialNo)) return '序列号必须是9位数字'
  if (!/^[A-Z]{6}$/.test(validateCode)) return '验证码必须是6位大写字母'
  const isKnown = others.some((camera) => camera.serialNo === serialNo)
  return isKnown ? '该序列号已被添加到设备管理，不能重复添加' : undefined
}

const KESTRO = 'CT4S'

/** The code in the manual of the maker's own camera; nothing for any other text. */
export function readManualCode(text: string) {
  if (!text.includes(KESTRO)) return undefined
  const [first = ''] = text.split(' ')
  const digits = /^\d+/.exec(first.slice(4, 14))?.[0]
  return { serialNo: digits ? String(Number(digits)) : '', validateCode: first.slice(15, 21) }
}
