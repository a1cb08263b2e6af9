import { sleep } from '@/foundation/core/time/clock'
import { getArrayByNumber, type Clip } from './amountClips'
import CLIPS from './clips.json'
import { loadClip } from './player'

/** Amounts that arrive within this time are queued together. */
const POOL_MS = 300
/** A longer queue would be read long after the customers have left. */
const MOST_READ = 5
const OVERLAP_MS = 10

const queue: number[] = []
let pool: number[] | undefined
let isReading = false

/** All clips are loaded first, so that no gap opens between two syllables. */
async function read(clips: Clip[]): Promise<void> {
  const loaded = clips.map((clip) => ({
    ...CLIPS[clip],
    ...loadClip(`amount/${CLIPS[clip].file}`),
  }))
  await sleep(OVERLAP_MS)
  for (const { play, release, duration } of loaded) {
    play()
    await sleep(duration)
    setTimeout(release, OVERLAP_MS)
  }
}

async function readQueue(): Promise<void> {
  if (isReading) return
  isReading = true
  while (queue.length > 0) {
    const [amount = 0, ...more] = queue.splice(0, queue.length > MOST_READ ? queue.length : 1)
    await read(more.length > 0 ? ['lot'] : getArrayByNumber(amount))
  }
  isReading = false
}

function start(amount: number): void {
  if (pool) return void pool.push(amount)
  const amounts = (pool = [amount])
  setTimeout(() => {
    pool = undefined
    queue.push(...amounts)
    void readQueue()
  }, POOL_MS)
}

/** Says aloud how much money has come in. */
export const mediaFactory = { audio: { start } }
