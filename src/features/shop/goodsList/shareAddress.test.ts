/*
 * Checks that the shared address carries the company and the user in the places the link leaves
 * for them.
 */
import { afterEach, expect, it } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { shopAddressForShare } from './shareAddress'

// Both objects are shared by the whole module, so values left behind would reach the next test.
afterEach(() => {
  ServerConfig.commonConfig = {}
  AppContext.mainUserConfig = undefined
})

it('credits a shared goods page to the user, where the published link names a place for her', () => {
  AppContext.mainUserConfig = { cid: 7, userId: 3 } as typeof AppContext.mainUserConfig
  const baseZsmUrl = 'https://shop.example/index?cid=zelCid&saler=isSalerId'
  ServerConfig.commonConfig = { zsmLinkRule: { isZsmLinkRule: true, baseZsmUrl } }
  expect(shopAddressForShare(5)).toBe(
    'https://shop.example/commodityInfo?cid=7&saler=3&id=5&salerId=3',
  )
})
