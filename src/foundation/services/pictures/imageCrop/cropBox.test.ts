/*
 * Checks the crop box's arithmetic with plain numbers: from the shown box to the picture's own
 * pixels, and the first box's fit inside a small picture.
 */
import { expect, it } from 'vitest'
import { firstBox, regionOf } from './cropBox'

const shown = { left: 20, top: 100, width: 400, height: 300, naturalWidth: 800, naturalHeight: 600 }

it.each([
  ['the left half', { left: 20, top: 100, width: 200, height: 300 }, '0,400,0,600'],
  ['all of it', shown, '0,800,0,600'],
  ['a part', { left: 70, top: 150, width: 200, height: 100 }, '100,500,100,300'],
  [
    'an edge that rounds outwards',
    { left: 20.25, top: 100, width: 399.75, height: 300 },
    '1,800,0,600',
  ],
])('tells the region of %s', (_, box, region) => {
  expect(regionOf(box, shown)).toBe(region)
})

// The narrow picture leaves 230 - 200 = 30 beside the box, so its left is 80 + 30 = 110.
it.each([
  ['a large picture', shown, { left: 70, top: 150, width: 200, height: 200 }],
  [
    'a low one',
    { left: 0, top: 200, width: 390, height: 120 },
    { left: 50, top: 200, width: 200, height: 120 },
  ],
  [
    'a narrow one',
    { left: 80, top: 0, width: 230, height: 600 },
    { left: 110, top: 50, width: 200, height: 200 },
  ],
])('begins inside %s', (_, picture, box) => {
  expect(firstBox(picture)).toEqual(box)
})
