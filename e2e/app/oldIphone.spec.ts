/*
 * Runs the app in a page dressed up as an old iPhone, to find code or styles that such a browser
 * cannot handle. One sale is carried through, then one screen after another is opened in the same
 * session.
 */
import type { ScreenName } from '@/foundation/platform/screens'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { tap } from '../support/controls'
import { useOldIphone } from '../support/oldIphone'
import { addByTap, expectDue, expectSold } from '../support/sale'
import { expect, test } from '../support/test'

/** The first of each room. */
const SCREENS: ScreenName[] = [
  'eventmenu.storeHouseList',
  'eventmenu.accountList',
  'eventmenu.storeTab',
  'eventmenu.printSetting',
  'eventmenu.operationRecords',
  'eventmenu.clientList',
  'eventmenu.supplierList',
  'eventmenu.deliveryCompany',
  'eventmenu.storeTransferList',
  'eventmenu.purchaseEdit',
  'eventmenu.cash',
  'eventmenu.revenueReport',
  'eventmenu.brdShopPhotoAlbumNews',
  'eventmenu.brdGoodsList',
  'eventmenu.ecommerce',
  'eventmenu.memberCard',
  'eventmenu.messageCenter',
  'eventmenu.aiScanStoreInOrder',
  'eventmenu.aiAssistant',
  'eventmenu.mineTab',
]

test('an iPhone with iOS 12 sells, and opens the first screen of every room', async ({
  app,
  page,
}) => {
  // The old browser has to be imitated before signing in, as that is when the app's first code
  // loads.
  await useOldIphone(page)
  await app.signIn()
  await tap(app.screen, '开销售单')
  await addByTap(app, GOODS.chips.name)
  await expectDue(app, '6.50')
  await tap(app.screen, '出售')
  await expectSold(app)
  for (const name of SCREENS) {
    await app.open(name)
    // Waiting comes before both checks, so a late redirect or a part that fails to load still
    // shows up in them.
    await app.settle()
    await app.expectState(name)
    await expect(app.screen).not.toContainText('加载失败')
  }
})
