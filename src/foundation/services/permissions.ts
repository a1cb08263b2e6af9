import { device } from '@/foundation/core/device'
import { showConfirm } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'

interface Need {
  /** As the phone's settings call it. */
  name: string
  permissions(androidVersion: number): string[]
}

const camera: Need = { name: '相机', permissions: () => ['CAMERA'] }
const contacts: Need = { name: '通讯录', permissions: () => ['READ_CONTACTS'] }
const location: Need = { name: '位置', permissions: () => ['ACCESS_FINE_LOCATION'] }

const readPictures: Need = {
  name: '照片',
  permissions: (version) => [version >= 13 ? 'READ_MEDIA_IMAGES' : 'READ_EXTERNAL_STORAGE'],
}

/** From Android 11 on, an app writes its own files and pictures without asking. */
const writeFiles: Need = {
  name: '存储',
  permissions: (version) => (version >= 11 ? [] : ['WRITE_EXTERNAL_STORAGE']),
}

/** Before Android 12, looking for Bluetooth devices counts as finding the phone's position. */
const bluetooth: Need = {
  name: '附近设备（或位置）',
  permissions: (version) =>
    version >= 12 ? ['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT'] : ['ACCESS_FINE_LOCATION'],
}

const AndroidPermissionConstant = {
  BASE64_TO_GALLERY: writeFiles,
  SAVE_IMAGE_ALBUM_SAVE: writeFiles,
  IMAGE_PICKER_CAMERA: camera,
  IMAGE_PICKER_CAMERA_ROLL: readPictures,
  IMAGE_PICKER_PICTURES: readPictures,
  PICK_CONTACT: contacts,
  BLUETOOTH_PRINTER_LIST: bluetooth,
  UPDATE_APP: writeFiles,
  SOCIAL_SHARING_TO_WE_CHAT_TIME_LINE: writeFiles,
  SOCIAL_SHARING_SHARE_WITH_OPTIONS: writeFiles,
  TAVREL_QRCODE_INNER_SCAN: camera,
  BLE_START_SCAN: bluetooth,
  BC_BLUETOOTH_START_SCAN_CLASSICAL: bluetooth,
  BC_BLUETOOTH_START_SCAN_CLASSICAL_MAP: location,
}

type PermissionKey = keyof typeof AndroidPermissionConstant

/** Only Android asks at run time. */
const androidPermissions = () =>
  device.platform === 'android' ? pluginProxy.permissions : undefined

async function missingPermissions(key: PermissionKey): Promise<string[]> {
  const plugin = androidPermissions()
  if (!plugin) return []
  await pluginProxy.app.ready()
  const needed = AndroidPermissionConstant[key].permissions(device.systemVersion)
  const granted = await Promise.all(needed.map((permission) => quietly(plugin.has(permission))))
  return needed.filter((_, position) => !granted[position])
}

/** Never asks the user, so it suits what the app does by itself. */
export const hasPermission = async (key: PermissionKey) =>
  (await missingPermissions(key)).length === 0

/** Asks for what the action needs and answers whether it may run. A refusal needs no message. */
export async function checkPermission(key: PermissionKey): Promise<boolean> {
  const missing = await missingPermissions(key)
  if (missing.length === 0) return true
  const answer = await quietly(androidPermissions()?.request(missing))
  if (answer === 'blocked') await offerSettings(AndroidPermissionConstant[key].name)
  return answer === 'granted'
}

async function offerSettings(name: string): Promise<void> {
  const message = `此功能需要${name}权限，请在系统设置中开启后重试`
  if (await showConfirm(message, { buttons: ['取消', '去设置'] })) {
    await quietly(androidPermissions()?.openSettings())
  }
}

/** What to tell the user when one Android permission is not granted. It never asks for it. */
export async function permissionProblem(permission: {
  key: string
  name: string
  errorMsg: string
}): Promise<string | undefined> {
  const plugin = androidPermissions()
  if (!plugin || (await quietly(plugin.has(permission.key)))) return undefined
  return `未授权${permission.name}权限，${permission.errorMsg}`
}
