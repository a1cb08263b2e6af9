/*
 * Each row runs a rule while the table is built, then its target is compared with the expected
 * one. Together the rows fix how sources differ: 1 opens the system browser for a slot but the
 * in-app one for a configured link, and 5 is a mini program for a popup's button and nothing for a
 * banner.
 */
import { expect, it } from 'vitest'
import {
  targetOfActivity,
  targetOfAdvertisement,
  targetOfJump,
  targetOfNewActivity,
  targetOfPopupButton,
  targetOfServerLink,
} from './targetRules'

const url = 'https://maker.test/a'
const FRAME = 'eventmenu.commonIFrame'
/**
 * Serves as input and as expected result: its JSON is what a slot sends, and its two keys are what
 * a framed page must receive. The cached row adds `cache` to the JSON and still expects these two
 * keys, because that flag picks the host and is not passed on.
 */
const page = { title: '活动', currentUrl: url }
const jumpParam = JSON.stringify(page)
const screen = (state: string, params?: object) => ({ kind: 'screen', state, params })

// prettier-ignore
it.each([
  ['a slot’s 1 leaves the app', targetOfJump({ jumpType: 1, jumpLink: url }), { kind: 'system', url }],
  ['a slot’s type may be text', targetOfJump({ jumpType: '2', jumpLink: url }), { kind: 'inApp', url }],
  ['a framed page lies in the parameters', targetOfJump({ jumpType: 3, jumpLink: FRAME, jumpParam }), screen(FRAME, page)],
  ['a cached page has its own host', targetOfJump({ jumpType: 3, jumpLink: FRAME, jumpParam: JSON.stringify({ ...page, cache: true }) }), screen('eventmenu.subCommonIFrame', page)],
  ['unreadable parameters are empty', targetOfJump({ jumpType: 4, jumpLink: 'x', jumpParam: '{' }), screen('x', { title: '', currentUrl: '' })],
  ['a banner knows no mini program', targetOfJump({ jumpType: 5, jumpLink: 'p' }), undefined],
  ['a popup’s button does', targetOfPopupButton({ jumpType: '5', jumpLink: 'p' }), { kind: 'miniProgram', path: 'p' }],
  ['an advertisement frames without a state', targetOfAdvertisement({ jumpType: 3, jumpParam }), screen(FRAME, page)],
  ['a configured 1 stays in the app', targetOfServerLink(url, 1), { kind: 'inApp', url }],
  ['a configured type must be a number', targetOfServerLink(url, '1'), undefined],
  ['a configured page is cached', targetOfServerLink(url, 3, '活动'), screen('eventmenu.subCommonIFrame', page)],
  ['a pushed "outApp"', targetOfActivity({ openType: 'outApp', currentUrl: url }), { kind: 'system', url }],
  ['the icon’s frame comes first', targetOfNewActivity({ url, title: '活动', openInIframe: true, openLink: true }), screen(FRAME, page)],
])('%s', (_case, target, expected) => expect(target).toEqual(expected))
