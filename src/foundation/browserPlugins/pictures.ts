/*
 * Takes pictures through a file field and hands them out as object URLs, and saves pictures
 * through the `files` plugin. A pick asks for files, keeps the permitted number and shrinks each
 * one if asked. The addresses gather in `cachedAddresses` and hold their data until `deleteCache`
 * revokes them, so it must not run while a picture is still to be read.
 */
import {
  pluginProxy,
  PluginError,
  type AlbumPlugin,
  type ImagePickerOptions,
  type ImagePickerPlugin,
} from '@/foundation/plugins'

const LONGEST_SIDE = 1600

function askForFiles({ multiple, isCamera }: { multiple: boolean; isCamera: boolean }) {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept: 'image/*', multiple, hidden: true })
  if (isCamera) input.setAttribute('capture', 'environment')
  // Safari reports nothing from a field that is not on the page.
  document.body.append(input)
  return new Promise<File[]>((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    // Closing the dialog counts as choosing nothing. Otherwise the promise would stay pending and
    // the field would remain on the page.
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  }).finally(() => input.remove())
}

function decode(file: File): Promise<HTMLImageElement | undefined> {
  const image = new Image()
  return new Promise<HTMLImageElement | undefined>((resolve) => {
    image.onload = () => resolve(image)
    // A failure resolves to `undefined` instead of rejecting, which lets `compress` return the
    // file as it is.
    image.onerror = () => resolve(undefined)
    image.src = URL.createObjectURL(file)
  }).finally(() => URL.revokeObjectURL(image.src))
}

/** A file that is no picture stays as it is, for the store to refuse with its reason. */
async function compress(file: File, quality: number): Promise<Blob> {
  const image = await decode(file)
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')
  if (!image || !context) return file

  // Pictures are only ever made smaller: 3200 x 2400 gets the scale 0.5 and becomes 1600 x 1200,
  // while 800 x 600 keeps the scale 1.
  const scale = Math.min(1, LONGEST_SIDE / Math.max(image.width, image.height))
  canvas.width = Math.round(image.width * scale)
  canvas.height = Math.round(image.height * scale)
  // A JPEG would turn what is transparent black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  // `quality` is a percentage and `toBlob` takes a fraction, so 80 becomes 0.8. If the canvas
  // yields no blob, the original file is used.
  return new Promise((resolve) =>
    canvas.toBlob((blob) => resolve(blob ?? file), 'image/jpeg', quality / 100),
  )
}

const cachedAddresses: string[] = []

async function pick(options: ImagePickerOptions, isCamera: boolean): Promise<string[]> {
  const { maximumImagesCount = 1, quality } = options
  const files = await askForFiles({ multiple: maximumImagesCount > 1, isCamera })
  const addresses: string[] = []
  // The field can allow several files but not limit their number, so the surplus is cut off here.
  // Working through them one by one keeps their order.
  for (const file of files.slice(0, maximumImagesCount)) {
    addresses.push(URL.createObjectURL(options.compress ? await compress(file, quality) : file))
  }
  cachedAddresses.push(...addresses)
  return addresses
}

export const imagePicker: ImagePickerPlugin = {
  takePhoto: (options) => pick(options, true),
  getPictures: (options) => pick(options, false),
  async deleteCache() {
    // `splice(0)` empties the list while handing over its content, so no address is revoked a
    // second time.
    for (const address of cachedAddresses.splice(0)) URL.revokeObjectURL(address)
  },
}

export const album: AlbumPlugin = {
  async saveImage(address) {
    const picture = await pluginProxy.files.read(address)
    // The extension comes from the type: `image/png` gives `png`. Data of a type that is no image
    // is refused.
    const extension = /^image\/(\w+)/.exec(picture.type)?.[1]
    if (!extension) throw new PluginError()
    await pluginProxy.files.write('documents', `图片${Date.now()}.${extension}`, picture)
  },
}
