/*
 * Checks how stored banner ages are sorted against the banners served now.
 */
import { expect, it } from 'vitest'
import { ageBanners } from './bannerAges'

// Banner 1 is eight days old and ignored, 2 is kept at seven, 3 is no longer served and vanishes,
// and 4 is new and starts at now.
it('gives up a banner from its eighth day on, and forgets those that are no longer served', () => {
  const now = new Date(2026, 5, 20, 12).getTime()
  const seen = (id: number, days: number) => ({ id, time: now - days * 86_400_000 })
  expect(ageBanners([1, 2, 4], [seen(1, 8), seen(2, 7), seen(3, 1)], now)).toEqual({
    kept: [seen(2, 7), seen(4, 0)],
    ignored: [seen(1, 8)],
  })
})
