/*
 * Checks the box of the guide pictures for three view sizes.
 */
import { expect, it } from 'vitest'
import { pictureBox } from './pictureBox'

it.each([
  [360, 640, '358.4px 640px 0px'],
  [360, 780, '360px 642.86px 68.57px'],
  [800, 800, '448px 800px 0px'],
])('fits the pictures into %i × %i', (width, height, box) => {
  // The joined text relies on the key order width, height, marginTop.
  expect(Object.values(pictureBox(width, height)).join(' ')).toBe(box)
})
