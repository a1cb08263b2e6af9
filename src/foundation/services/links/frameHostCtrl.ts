/*
 * Connects a framed page with the app by listening to the window's messages for as long as the
 * calling scope lives. `handleMessage` checks the sender and picks the action, while this host
 * adds sharing, copying, app links and the storage check. What a page leaves out of a share
 * request is filled in from the screen's own `params`.
 */
import { onScopeDispose, type Ref } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { logPath } from '@/foundation/core/log'
import { maker } from '@/foundation/core/maker'
import { useScreen } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { copyByClipBoard } from '../copyByClipBoard'
import { mayUpload } from '../pictures/storageSpace'
import { SHARE_CHANNELS, shareForWeb } from '../sharing/shareLinks'
import { handleMessage, type FrameActions, type FrameRequest } from './frameMessages'
import { isWebAddress } from './linkRules'
import { openTarget } from './targets'

/** Lets the page in this frame talk to the app, while its screen is shown. */
export function useFrameHost(frame: Readonly<Ref<HTMLIFrameElement | null>>) {
  const { params, isShown } = useScreen<'eventmenu.commonIFrame'>()

  /** The page may name what is shared in its place. */
  function linkOf({ text }: FrameRequest) {
    // Anything but an http or https address gives way to the page the screen was opened with. The
    // other members give way only when empty or no text.
    const url = text('shareUrl')
    return {
      url: isWebAddress(url) ? url : params.currentUrl,
      title: text('shareTitle') || params.title,
      description: text('shareDescription') || params.description,
      thumb: text('shareImgUrl') || params.shareImgUrl,
    }
  }

  const own: FrameActions = {
    openShareModal(request) {
      logPath('mainShare')
      const link = linkOf(request)
      const channels = SHARE_CHANNELS.map(({ text, share }) => ({ text, run: () => share(link) }))
      return showActions(channels, { title: '分享到' })
    },
    shareForWeb: (request) => shareForWeb(linkOf(request)),
    openAppLink: ({ text }) => openTarget({ kind: 'inApp', url: text('actionUrl') }),
    copyByClipBoard: () => copyByClipBoard(maker.servicePhone, maker.servicePhone),
    async verifyStorageSpace({ object: { file }, answer }) {
      // A size of '2048' counts as 2048; a missing or unreadable one, or a `file` that is no
      // record, counts as 0.
      const size = (isRecord(file) && Number(file.size)) || 0
      // The page gets an answer only when the upload may go ahead, and its `file` comes back with
      // it.
      if (await mayUpload({ size })) answer({ actionType: 'verifyStorageSpace', file })
    },
  }

  function hear(message: MessageEvent) {
    // The added slashes make the host match to its end, so a page on `a.cnx` does not pass for
    // origin `a.cn`, while an address without a path still matches.
    const isOpenedSite = `${params.currentUrl}/`.startsWith(`${message.origin}/`)
    // Spreading false adds nothing. `own` comes last, so the screen's `params.actions` cannot
    // replace an action of this host.
    const actions = { ...(isOpenedSite && params.actions), ...own }
    return isShown.value && handleMessage(message, frame.value?.contentWindow, actions)
  }
  window.addEventListener('message', hear)
  // Removal needs the same function that was added, which is why `hear` has a name.
  onScopeDispose(() => window.removeEventListener('message', hear))
}
