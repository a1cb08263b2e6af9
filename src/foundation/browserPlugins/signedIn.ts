import { defineWindow } from '@/foundation/platform'
import type { AudioPlugin, Plugins } from '@/foundation/plugins'
import { answered, share } from '.'
import { chat, push } from './messaging/feed'

const showVideo = defineWindow(() => import('./VideoPanel.vue'))
const askForLabel = defineWindow(() => import('./LabelPanel.vue'))

const players = new Map<number, HTMLAudioElement>()

const audio: AudioPlugin = {
  create: async (player, address) => void players.set(player, new Audio(address)),
  // A browser makes no sound before the first tap on the page.
  play: async (player) =>
    players
      .get(player)
      ?.play()
      .catch(() => undefined),
  async release(player) {
    players.get(player)?.pause()
    players.delete(player)
  },
}

const shareIn = (title: string) => (card: { url: string; title: string; description: string }) =>
  share({ title, text: `${card.title}\n${card.description}`, link: card.url })

/** What takes the place of the devices that only a signed-in user needs. The start does without. */
export const signedInPlugins: Partial<Plugins> = {
  push,
  chat,

  // Neither key nor token is shown.
  tavrelVideo: {
    async openServiceVideo(_key, _token, address, { title }) {
      await showVideo({ title, address })
    },
  },
  audio,
  qq: { shareToQQ: shareIn('发送给QQ好友'), shareToQzone: shareIn('分享到QQ空间') },
  textRecognition: { recognize: () => answered(askForLabel()) },
}
