import { device } from '@/foundation/core/device'
import { pluginProxy, quietly } from '@/foundation/plugins'

let lastPlayer = 0

/** iOS finds a file of the package by its bare path. */
const addressOf = (path: string) =>
  device.platform === 'ios' ? path : new URL(path, location.href).href

/** Loads a clip below `media/`. A missing file or a missing device makes no sound and no message. */
export function loadClip(name: string) {
  const { audio } = pluginProxy
  const player = ++lastPlayer
  void quietly(audio?.create(player, addressOf(`media/${name}.mp3`)))
  return {
    play: () => void quietly(audio?.play(player)),
    release: () => void quietly(audio?.release(player)),
  }
}
