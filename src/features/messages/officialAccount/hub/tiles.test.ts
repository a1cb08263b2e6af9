/*
 * Checks which tiles are left out, by the codes still offered and by the shop's industry.
 */
import { expect, it } from 'vitest'
import { shownTiles } from './tiles'

const namesOf = (circumstances: Partial<Parameters<typeof shownTiles>[0]>) =>
  shownTiles({ industry: 1, ...circumstances }).flatMap(({ tiles }) =>
    tiles.map(({ name }) => name),
  )

it('leaves out what the cloud has retired, unless that is not known', () => {
  expect(namesOf({})).toContain('live')
  // 'goods' carries no code, so a list of codes that does not name it still leaves it in.
  expect(namesOf({ codes: ['integral'] })).toEqual(expect.arrayContaining(['integral', 'goods']))
  expect(namesOf({ codes: ['integral'] })).not.toContain('live')
})

it('shows only what the shop’s industry needs', () => {
  expect(namesOf({ industry: 2 })).not.toContain('debt')
})
