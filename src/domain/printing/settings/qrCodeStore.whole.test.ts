/*
 * Runs the QR code store against a connected test back end, to show that saving one order type
 * keeps what was stored for another in the meantime.
 */
import { expect, it } from 'vitest'
import { connectShop } from '../../../../backend/connectShop'
import { saveOrUpdateUserQrcode, getUserQrcodeConfigs } from '../api'
import { emptySetting, toQrcodeShops } from './qrCodeRules'
import { loadUserQrcodes, readQrCodeSetting, saveQrCodeSetting } from './qrCodeStore'

const settingOf = (text: string) => ({ ...emptySetting(), enable: true, text: [text] })

it('keeps the codes of other documents that were saved on a second phone since', async () => {
  connectShop()
  await loadUserQrcodes()
  // Calling the API directly bypasses the store, as a save on another phone would.
  await saveOrUpdateUserQrcode([
    ...toQrcodeShops(1, settingOf('sale')),
    ...toQrcodeShops(3, settingOf('purchase')),
  ])
  expect(await readQrCodeSetting(1)).toMatchObject({ text: ['sale'] })

  await saveOrUpdateUserQrcode([
    ...toQrcodeShops(1, settingOf('sale')),
    ...toQrcodeShops(3, settingOf('purchase, later')),
  ])
  // The store still holds 'purchase' here. The save reads the back end again before it sends all
  // types, which is how 'purchase, later' survives.
  await saveQrCodeSetting(1, settingOf('sale, changed'))
  const saved = (await getUserQrcodeConfigs()).flatMap(({ qrcodeText }) => qrcodeText || [])
  expect(saved).toEqual(['sale, changed', 'purchase, later'])
})
