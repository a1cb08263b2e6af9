/*
 * Checks when a preview gets a border: the template must ask for one and the server must build
 * that order type. The mocked settings make type 2 alone server-built, and the layout function is
 * a spy that reveals the context it was given.
 */
import { expect, it, vi } from 'vitest'
import { registerRooms } from '@/foundation/platform/rooms'
import type { LayOut } from '../layout/receipt'
import { getSampleData } from './printData'

vi.mock('../settings/qrCodeStore', () => ({ getQrCodeSetting: async () => undefined }))
vi.mock('../settings/printConfigs', () => ({
  getPrintFields: async () => [],
  getPrintModeConfigs: async () => [{ typeId: 2, printMode: 1 }],
}))

const layOut = vi.fn<LayOut>(() => [])
const kindOf = (orderType: number) => ({ orderType, loadSample: async () => layOut })
// Both kinds share one spy, so each case looks at the last call.
registerRooms([{ prints: [kindOf(1), kindOf(2)] }])

it.each([
  [2, 1, true],
  [2, 0, false],
  [1, 1, false],
])('a preview of kind %i with border %i has one: %s', async (orderType, border, hasBorder) => {
  await getSampleData({ orderType, border })
  expect(layOut).toHaveBeenLastCalledWith(expect.objectContaining({ hasBorder }))
})
