// Makes the app's sound clips, which are kept in the repository. Needs `espeak-ng` and `lame`.
import { Buffer } from 'node:buffer'
import { execFileSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'

const RATE = 22_050
const WAV_HEADER_BYTES = 44
/**
 * Samples up to this loudness, on a scale that ends at 32,768, are trimmed from both ends of
 * speech.
 */
const SILENCE = 300
/** What the encoder puts in front of a clip. */
const LEAD_MS = 50

function speak(pinyin) {
  const wav = execFileSync('espeak-ng', ['-v', 'cmn-latn-pinyin', '-s', '165', '--stdout', pinyin])
  // The copy gives the samples a buffer of their own. The `buffer` of the subarray itself would
  // still contain the header.
  const samples = new Int16Array(Uint8Array.from(wav.subarray(WAV_HEADER_BYTES)).buffer)
  const isHeard = (sample) => Math.abs(sample) > SILENCE
  // If nothing is loud enough, both searches give -1 and the clip comes out empty.
  return samples.slice(samples.findIndex(isHeard), samples.findLastIndex(isHeard))
}

/** Tones of the same length, each fading out. */
function tones(seconds, ...hertz) {
  const length = Math.round(seconds * RATE)
  return Int16Array.from({ length: length * hertz.length }, (_, at) => {
    // `at` runs on through all tones, and `at / length` picks the pitch. For two tones of 0.17 s,
    // about 3,750 samples each, sample 5,000 belongs to the second.
    const wave = Math.sin((2 * Math.PI * hertz[Math.floor(at / length)] * at) / RATE)
    // Full volume for three quarters of a tone, then a straight fall towards 0, so that no tone
    // breaks off abruptly.
    return 20_000 * wave * Math.min(1, 4 * (1 - (at % length) / length))
  })
}

/** Answers the clip's play time in milliseconds. */
function write(name, samples) {
  const file = `public/media/${name}.mp3`
  mkdirSync(path.dirname(file), { recursive: true })
  // Raw samples carry no header, so the encoder has to be told the rate, here 22.05 kHz, and that
  // there is one channel.
  const options = ['-r', '-s', String(RATE / 1000), '-m', 'm', '-b', '32', '-t', '--quiet']
  execFileSync('lame', [...options, '-', file], { input: Buffer.from(samples.buffer) })
  // 22,050 samples last 1000 ms, which gives 1050 with the lead.
  return Math.round((1000 * samples.length) / RATE) + LEAD_MS
}

// prettier-ignore
const AMOUNT = {
  零: 'ling2', 一: 'yi1', 二: 'er4', 三: 'san1', 四: 'si4', 五: 'wu3', 六: 'liu4', 七: 'qi1',
  八: 'ba1', 九: 'jiu3', 十: 'shi2', 百: 'bai3', 千: 'qian1', 万: 'wan4', 亿: 'yi4',
  点: 'dian3', 元: 'yuan2',
  get: 'shou1 kuan3 dao4 zhang4', it: 'zheng3', lot: 'nin2 you3 duo1 bi3 shou1 kuan3 dao4 zhang4',
}

const clips = Object.entries(AMOUNT).map(([clip, pinyin]) => {
  // Chinese characters do not match `\w`, so 零 is filed under `ling2`, while `get`, `it` and `lot`
  // keep their own names.
  const file = /^\w+$/.test(clip) ? clip : pinyin
  return [clip, { file, duration: write(`amount/${file}`, speak(pinyin)) }]
})
writeFileSync(
  'src/foundation/services/sounds/clips.json',
  `${JSON.stringify(Object.fromEntries(clips), null, 2)}\n`,
)

// The clips from here on are just written. Their play times do not go into the JSON.
write('scanner/di', tones(0.12, 2000))
write('scanner/dengdeng', tones(0.17, 520, 390))
write('scanner/goodsFull', speak('shu4 liang4 yi3 man3'))
write('scanner/invalidBarcode', speak('wu2 xiao4 tiao2 ma3'))
write('scanner/networkError', speak('wang3 luo4 yi4 chang2'))
write('scanner/addError', speak('tian1 jia1 shi1 bai4'))
write('brdOrderNotice', speak('nin2 you3 xin1 de5 ding4 dan1, qing3 ji2 shi2 chu3 li3'))
