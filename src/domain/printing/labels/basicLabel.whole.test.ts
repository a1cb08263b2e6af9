/*
 * Both copies are opened before either is saved, as on two phones, so the second save has to add
 * its own changes to those of the first.
 */
import { expect, it } from 'vitest'
import { connectShop } from '../../../../backend/connectShop'
import { getLabelPrintSetting } from './api'
import { saveBasicLabel } from './basicLabel'

it('keeps what was changed on a second phone since', async () => {
  connectShop()
  const open = () => getLabelPrintSetting(['goodsName', 'price'])
  const [one, other] = [await open(), await open()]
  await saveBasicLabel(one, {
    printObj: { ...one.printObj, gap: 5 },
    checkColumns: ['goodsName'],
  })
  // Price was already ticked when this copy was opened, so it counts as unchanged, and its removal
  // by the first save stands.
  await saveBasicLabel(other, {
    printObj: { ...other.printObj, times: 2 },
    checkColumns: ['goodsName', 'price', 'unit'],
  })
  expect(await open()).toEqual({
    printObj: { ...one.printObj, gap: 5, times: 2 },
    checkColumns: ['goodsName', 'unit'],
  })
})
