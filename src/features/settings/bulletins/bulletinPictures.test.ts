/*
 * Checks which pictures of a bulletin without an id go with its next save.
 */
import { expect, it } from 'vitest'
import { useBulletinPictures } from './bulletinPictures'

it('relates a new picture once, and not again after a colleague has removed it', async () => {
  const pictures = useBulletinPictures(() => undefined)
  await pictures.add({ id: 7, url: 'shelf.jpg' })
  const saved = pictures.joinedWith([])
  expect(saved).toMatchObject([{ imgId: 7 }])
  pictures.show(saved)
  // `show` noted 7 as saved, so its absence from the store means a removal.
  expect(pictures.joinedWith([])).toEqual([])
  expect(pictures.joinedWith([{ id: 1, imgId: 7, url: 'shelf.jpg' }])).toHaveLength(1)
})
