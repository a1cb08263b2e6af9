import { pictureQualityList } from '@/foundation/core/constants/pictureQuality'
import { device } from '@/foundation/core/device'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow } from '@/foundation/platform'
import {
  pluginMessage,
  pluginProxy,
  quietly,
  type ImagePickerOptions,
  type PictureOptions,
} from '@/foundation/plugins'
import { checkPermission } from '../permissions'

interface CameraOptions {
  /** Lets the user crop. The device's setting decides unless it is given. */
  allowEdit?: boolean
  notCompress?: boolean
  /** 1 to 100, in place of the user's setting. */
  quality?: number
  /** The longest side, on Android. */
  width?: number
  maximumImagesCount?: number
  targetWidth?: number
  targetHeight?: number
}

const FULL_QUALITY = 100
const TARGET_SIDE = 800

function getPictureQuality(): number {
  const setting = Number(ServerConfig.businessConfigValue.pictureQuality)
  if (setting === pictureQualityList.nondestructively) return FULL_QUALITY
  return setting === pictureQualityList.highDefinition ? 75 : 50
}

/** The user's setting. A screen that needs the whole picture overrules it. */
export const allowEditGoodImg = remembered('allowEditGoodImg', {
  for: 'device',
  as: ['true', 'false'],
})

function pictureOptions({ allowEdit, notCompress, quality }: CameraOptions): PictureOptions {
  return {
    quality: notCompress ? FULL_QUALITY : quality || getPictureQuality(),
    correctOrientation: true,
    allowEdit: allowEdit ?? allowEditGoodImg.value,
  }
}

function pickerOptions(options: CameraOptions): ImagePickerOptions {
  const { width = 0, maximumImagesCount = 1 } = options
  const basics = pictureOptions(options)
  const size = width > 0 && device.platform === 'android' ? { width, height: width } : {}
  return { ...basics, ...size, maximumImagesCount, compress: basics.quality !== FULL_QUALITY }
}

/** Android's pickers may answer a bare path, which cannot be read. */
function readable(address: string): string {
  return device.platform === 'android' && !address.includes('://') ? `file://${address}` : address
}

async function getPictures(source: 'camera' | 'album', options: CameraOptions): Promise<string[]> {
  const { imagePicker, camera } = pluginProxy
  if (imagePicker) {
    const ask = source === 'camera' ? imagePicker.takePhoto : imagePicker.getPictures
    return (await ask(pickerOptions(options))).map(readable)
  }
  const { targetWidth = TARGET_SIDE, targetHeight = TARGET_SIDE } = options
  const asked = { ...pictureOptions(options), source, targetWidth, targetHeight }
  return camera ? [readable(await camera.getPicture(asked))] : []
}

/** The local address of a new photo, or nothing. */
export async function startCamera(options: CameraOptions = {}): Promise<string | undefined> {
  if (!(await checkPermission('IMAGE_PICKER_CAMERA'))) return undefined
  return (await quietly(getPictures('camera', options)))?.[0]
}

/** The local addresses of pictures from the album; none when the user picked none. */
export async function openCameraRoll(options: CameraOptions = {}): Promise<string[]> {
  if (!(await checkPermission('IMAGE_PICKER_CAMERA_ROLL'))) return []
  return (await quietly(getPictures('album', options))) ?? []
}

/** Like `openCameraRoll` for several pictures, and it tells the user when the picker fails. */
export async function getPicturesInImagePicker(options: CameraOptions = {}): Promise<string[]> {
  if (!(await checkPermission('IMAGE_PICKER_PICTURES'))) return []
  try {
    return await getPictures('album', { maximumImagesCount: 9, ...options })
  } catch (error) {
    if (pluginMessage(error) !== 'No images selected') {
      toastShow('上传图片失败，请检查手机设置中照片权限是否开启或重新选择图片！')
    }
    return []
  }
}

/** Removes the pickers' temporary files. Their addresses lead nowhere afterwards. */
export async function cleanupPictures(): Promise<void> {
  await quietly(pluginProxy.imagePicker?.deleteCache() ?? pluginProxy.camera?.cleanup())
}
