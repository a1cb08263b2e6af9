/*
 * Puts browser counterparts in place of the device plugins: windows ask for what a scanner or an
 * address book would supply, printers draw on the page, and whatever would leave the app is shown
 * in a preview. Windows resolve to `undefined` when they are closed. `answered` turns that into a
 * `PluginError`, while `share` disregards it.
 */
import { defineWindow } from '@/foundation/platform'
import { PluginError, type Plugins } from '@/foundation/plugins'
import { album, imagePicker } from './pictures'
import { drawnPrinter } from './printer/drawnPrinter'
import { drawnSheetPrinter } from './printer/drawnSheetPrinter'
import { files } from './writtenFiles'

const askForCode = defineWindow(() => import('./CodePanel.vue'))
const showShare = defineWindow(() => import('./SharePreview.vue'))
const askForContact = defineWindow(() => import('./contacts/ContactPicker.vue'))

/** A window that is closed without an answer is a cancelled device. */
export async function answered<Answer>(window: Promise<Answer | undefined>): Promise<Answer> {
  const answer = await window
  // Only `undefined` counts as closed, so an answer such as `false`, 0 or an empty text still gets
  // through.
  if (answer === undefined) throw new PluginError()
  return answer
}

/** Nothing leaves a browser, so nothing can fail, however the preview is closed. */
export async function share(preview: Parameters<typeof showShare>[0]): Promise<void> {
  await showShare(preview)
}

/** What takes the devices' place in a browser. What it shows is loaded on first use. */
export const browserEnvPlugins: Partial<Plugins> = {
  imagePicker,
  album,
  files,
  bluetoothPrinter: drawnPrinter,
  sheetPrinter: drawnSheetPrinter,

  downloads: {
    async download(url, { folder, name }, onProgress) {
      // The file is read whole before anything is reported, so progress jumps to complete in one
      // step, ahead of the write.
      const file = await files.read(url)
      onProgress({ loaded: file.size, total: file.size })
      return files.write(folder, name, file)
    },
    scanMedia: () => Promise.resolve(),
  },

  barcodeScanner: {
    async scan() {
      const text = await askForCode()
      // An empty text may be an answer or a closed panel; `cancelled` tells which. Unlike
      // `pickContact`, a closed panel does not reject here.
      return { text: text ?? '', cancelled: text === undefined }
    },
  },

  datePicker: {
    show: async (options) => (await import('@/foundation/widgets/wheels/wheels')).pickDate(options),
  },

  contacts: {
    find: async (filter) => (await import('./contacts/addressBook')).findContacts(filter),
    pickContact: () => answered(askForContact()),
  },

  appLauncher: {
    canLaunch: async () => true,
    start: (target) =>
      share({ title: '打开应用', text: typeof target === 'string' ? target : target.link }),
  },

  socialSharing: {
    shareWithOptions: ({ files, message }) => share({ title: '分享', text: message, files }),
    shareToWeChatTimeLine: ({ files, message }) =>
      share({ title: '分享到朋友圈', text: message, files }),
  },

  qq: {
    shareToQQ: ({ title, description, url: link, imageUrl: thumb }) =>
      share({ title: '发送给QQ好友', text: `${title}\n${description}`, link, thumb }),
    // `imageUrl` is a list here, unlike in `shareToQQ`. The first picture becomes the thumb, and
    // an empty list leaves it undefined.
    shareToQzone: ({ title, description, url: link, imageUrl: [thumb] }) =>
      share({ title: '分享到QQ空间', text: `${title}\n${description}`, link, thumb }),
  },

  wechat: {
    isInstalled: () => Promise.resolve(true),
    // A given `text` wins, even an empty one; otherwise title and description are joined, and a
    // missing one leaves no blank line. A message with an image sends it as the file and drops the
    // thumb, while others keep the thumb and send no file.
    share: ({ scene, text, message }) =>
      share({
        title: scene === 'timeline' ? '分享到朋友圈' : '发送给微信好友',
        text: text ?? [message?.title, message?.description].filter(Boolean).join('\n'),
        link: message?.media.webpageUrl,
        thumb: message?.media.image ? undefined : message?.thumb,
        path: message?.media.path,
        files: message?.media.image ? [message.media.image] : [],
      }),
    openMiniProgram: ({ userName, path }) => share({ title: '打开小程序', text: userName, path }),
    openCustomerServiceChat: ({ corpUrl }) => share({ title: '打开微信客服', text: corpUrl }),
  },
}
