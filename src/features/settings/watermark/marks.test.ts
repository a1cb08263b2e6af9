/*
 * Checks that stored settings survive the way into the editor's form and back, and what a save
 * drops or reorders.
 */
import { expect, it } from 'vitest'
import { freshMark, toConfig, toWatermark } from './marks'

it('stores a mark again as it came, also at a position that is not offered', () => {
  const stored = {
    position: 'north',
    type: '1',
    watermarkWord: '',
    size: 75,
    color: 'ff0000',
    transparency: 40,
    shadow: 50,
    extraParameter: '{"showGoodsName":false,"showGoodsSn":true}',
  }
  // The trip can be exact because the uses are sorted already, and 75 and 50 are values that
  // `toRecord` itself writes.
  const config = { watermarkApplyConfig: '1,3', watermarkStyleConfigList: [stored] }
  expect(toConfig(toWatermark(config))).toEqual(config)
})

it('leaves out empty positions, and stores no mark that cannot be seen', () => {
  const marks = { nw: freshMark(), se: { ...freshMark(), text: '店', transparency: 0 } }
  expect(toConfig({ uses: ['3', '1'], marks })).toMatchObject({
    watermarkApplyConfig: '1,3',
    watermarkStyleConfigList: [{ position: 'se', size: 50, color: 'ffffff', transparency: 100 }],
  })
})
