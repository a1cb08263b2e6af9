import type { AudioPlugin, Plugins } from '@/foundation/plugins'
import { chat, push } from './messaging/feed'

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

/** What takes the place of the devices that only a signed-in user needs. The start does without. */
export const signedInPlugins: Partial<Plugins> = { push, chat, audio }
