/*
 * Runs the openers of links and screens against the real list of visits, with empty screens
 * registered in place of the app's own and the log mocked. Since the visits, the session and local
 * storage are shared by all tests, each test starts again from a single visit to home.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { AppContext, endSession } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
import { setAliLog } from '@/foundation/core/log'
import { goByName } from '@/foundation/platform'
import { registerScreens } from '@/foundation/platform/screens'
import { currentVisit, visits } from '@/foundation/platform/visits'
import { goNoticeSetting, goTheLumoraPage, lumoraClickHandle, openServerLink } from './destinations'

vi.mock('@/foundation/core/log')

const load = async () => ({ default: {} })
registerScreens({
  'eventmenu.main': { load },
  'eventmenu.commonIFrame': { load },
  'eventmenu.subCommonIFrame': { load },
  'eventmenu.noticeSettingList': { load },
})

beforeEach(async () => {
  endSession()
  localStorage.clear()
  visits.length = 0
  AppContext.isSignedIn = true
  await goByName('eventmenu.main')
})

it('shows a configured page in the host that stays cached', async () => {
  const currentUrl = 'https://maker.test/a'
  await openServerLink(currentUrl, 3, '活动')
  expect(currentVisit()).toMatchObject({
    name: 'eventmenu.subCommonIFrame',
    params: { title: '活动', currentUrl },
  })
})

it('remembers that Lumora was looked at from home', async () => {
  lumoraClickHandle('lumora_click')
  await goTheLumoraPage()
  expect(currentVisit()?.params).toMatchObject({ title: 'Lumora' })
  // The flag is set only when home is the current screen, which `beforeEach` has arranged, and
  // true is stored as the text '1'.
  expect(localStore.get('isShowMobileMainLumoraPage')).toBe('1')
  expect(setAliLog).toHaveBeenCalledWith('eventmenu.main', 'lumora_click')
})

it.each([true, false])('opens the notice settings only with their right: %s', async (hasRight) => {
  AppContext.rights = new Set(hasRight ? ['noticeEdit'] : [])
  void goNoticeSetting()
  // Home is the first visit, so 2 means that the settings opened on top of it, and 1 that the user
  // stayed.
  await vi.waitFor(() => expect(visits).toHaveLength(hasRight ? 2 : 1))
})
