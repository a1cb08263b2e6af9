/*
 * Checks how amounts turn into clips, then which clips are really played. For the second part the
 * modules run against a phone that records its plugin calls, and the played files' names are
 * joined into one line to compare. Fake timers drive the waits.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'
import { getArrayByNumber } from './amountClips'

afterEach(() => vi.useRealTimers())

it.each([
  [0.5, '零点五元'],
  [10, '十元it'],
  [15, '十五元it'],
  [110, '一百一十元it'],
  [12.05, '十二点零五元'],
  [1005, '一千零五元it'],
  [1010, '一千零一十元it'],
  [100_500, '十万零五百元it'],
  [110_000, '十一万元it'],
  [100_000_005, '一亿零五元it'],
  [100_005_000, '一亿五千元it'],
])('reads %d as %s', (amount, spoken) => {
  expect(getArrayByNumber(amount).join('')).toBe(`get${spoken}`)
})

// As text these are "-3", "1e+21" and "NaN", none of which fits the pattern of a plain decimal.
it.each([-3, 1e21, NaN])('reads %d as 零 alone', (amount) => {
  expect(getArrayByNumber(amount)).toEqual(['零'])
})

/** Gives the function that lets all time pass and tells the clips that were played. */
async function listen() {
  const { phone } = await startOnPhone({ services: ['Media'] })
  return async () => {
    await vi.runAllTimersAsync()
    // Only create carries the file, and play just the player's number, so the two are joined by
    // that number.
    const files = new Map(phone.callsOf('Media.create').map(([player, file]) => [player, file]))
    const names = phone.callsOf('Media.play').map(([player]) => String(files.get(player)))
    return names.map((name) => /(\w+)\.mp3$/.exec(name)?.[1]).join(' ')
  }
}

// Six amounts exceed the five that are read singly, so one "lot" replaces them all.
it.each([
  [[1, 2], 'get yi1 yuan2 it get er4 yuan2 it'],
  [[1, 2, 3, 4, 5, 6], 'lot'],
])('announces %j as "%s"', async (amounts, clips) => {
  const heard = await listen()
  const { mediaFactory } = await import('./announcements')
  vi.useFakeTimers()
  amounts.forEach(mediaFactory.audio.start)
  expect(await heard()).toBe(clips)
})

// The second and third plays each clear the timer that the first one or its successor set, so
// "invalidBarcode" is never spoken.
it('tells the reason for the last refused scan only', async () => {
  const heard = await listen()
  const { mediaPlayerInStore } = await import('./sounds')
  vi.useFakeTimers()
  mediaPlayerInStore.play('invalidBarcode')
  mediaPlayerInStore.play()
  mediaPlayerInStore.play('goodsFull')
  expect(await heard()).toBe('dengdeng di dengdeng goodsFull')
})
