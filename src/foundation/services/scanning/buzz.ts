declare global {
  interface Window {
    /** What iOS before 14.5 has in place of `AudioContext`. */
    webkitAudioContext?: typeof AudioContext
  }
}

const TONE = { hertz: 220, seconds: 0.3 }
let audio: AudioContext | undefined

/** Says that a code was not taken. Whoever scans looks at the goods, not at the screen. */
export function buzz(): void {
  const Context = window.AudioContext ?? window.webkitAudioContext
  if (!Context) return
  audio ??= new Context()
  const tone = audio.createOscillator()
  tone.frequency.value = TONE.hertz
  tone.connect(audio.destination)
  tone.start()
  tone.stop(audio.currentTime + TONE.seconds)
}
