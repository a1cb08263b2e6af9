import { loadClip } from './player'

const REASONS = {
  goodsFull: 'goodsFull',
  invalidBarcode: 'invalidBarcode',
  networkError: 'networkError',
  pdaScanAddError: 'addError',
}
const WARNING_MS = 400

/** Plays one clip at a time: the next one cuts it. */
function oneAtATime() {
  let playing: ReturnType<typeof loadClip> | undefined
  return (name: string) => {
    playing?.release()
    playing = loadClip(name)
    playing.play()
  }
}

const playInStore = oneAtATime()
let reasonTimer: ReturnType<typeof setTimeout> | undefined

/** Whoever scans looks at the goods, not at the screen. */
export const mediaPlayerInStore = {
  /** A beep for a code that was taken; for one that was not, a warning and the reason. */
  play(soundType?: keyof typeof REASONS): void {
    clearTimeout(reasonTimer)
    playInStore(soundType ? 'scanner/dengdeng' : 'scanner/di')
    if (!soundType) return
    reasonTimer = setTimeout(() => playInStore(`scanner/${REASONS[soundType]}`), WARNING_MS)
  },
}

const playOrderNotice = oneAtATime()

export const mediaPlayerInBrdOrderNotice = { play: () => playOrderNotice('brdOrderNotice') }
