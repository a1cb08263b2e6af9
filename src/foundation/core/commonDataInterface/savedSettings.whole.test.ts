/*
 * Saves company and personal settings, then compares what the back end returns with what
 * `ServerConfig` holds in the running session.
 */
import { expect, it, vi } from 'vitest'
import { connectShop } from '../../../../backend/connectShop'
import { diraServices } from '../http'
import { ServerConfig } from '../serverConfig'
import {
  getCompanyConfigByKey,
  getCompanyConfigs,
  hasNewPrecisions,
  saveCompanyConfig,
} from './companyConfig'
import { getUserConfig, saveBusinessConfig } from './userConfig'

it("puts a company's saved setting in force past the reply cache, but holds a precision", async () => {
  connectShop()
  await getCompanyConfigs()
  await saveCompanyConfig({ currencySymbol: '$', pricePrecision: 3 })
  // The reload after saving holds the session's precisions, so the price stays at 2 places
  // although 3 is stored.
  expect(ServerConfig).toMatchObject({ currencySymbol: '$', pricePrecision: 2 })
  expect(await getCompanyConfigByKey('pricePrecision')).toMatchObject({ configValue: '3' })
  expect(await hasNewPrecisions()).toBe(true)
})

it('keeps the other personal settings when one is saved', async () => {
  connectShop()
  await saveBusinessConfig({ pictureQuality: 2 })
  await saveBusinessConfig({ defaultKeyBoard: 2 })
  const both = { pictureQuality: 2, defaultKeyBoard: 2 }
  expect(ServerConfig.businessConfigValue).toMatchObject(both)
  expect(JSON.parse((await getUserConfig('businessConfig')) ?? '')).toMatchObject(both)

  // The next post is the read that `saveBusinessConfig` makes first. This reply carries no
  // document, so the copy in `ServerConfig` supplies the other settings, and the save itself goes
  // through as usual.
  vi.spyOn(diraServices, 'post').mockResolvedValueOnce({ statusCode: 0 })
  await saveBusinessConfig({ zeroPaid: 1 })
  const all = { ...both, zeroPaid: 1 }
  expect(JSON.parse((await getUserConfig('businessConfig')) ?? '')).toMatchObject(all)
})
