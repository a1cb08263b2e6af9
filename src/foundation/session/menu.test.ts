/*
 * Looks through `Menu` for repeated `hashValue`s; a failure lists each number met again.
 */
import { expect, it } from 'vitest'
import { Menu, menuKeys } from './menu'

it('gives every function a number of its own, by which shortcuts are stored', () => {
  const numbers = menuKeys.map((key) => Menu[key].hashValue)
  expect(numbers.filter((number, place) => numbers.indexOf(number) !== place)).toEqual([])
})
