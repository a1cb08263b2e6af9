/*
 * Fixes which links may be shown inside the app or handed to the phone, and how links with the
 * app's own scheme are taken apart.
 */
import { expect, it } from 'vitest'
import { isWebAddress, mayHandToPhone, parseAppLink } from './linkRules'

// The script link with a blank, a tab and mixed case is still recognised, because `URL` drops and
// lowers these. A link without a scheme makes `URL` throw, and both answers are false.
it.each([
  ['https://example.com/help', true, true],
  ['tel:13800000001', false, true],
  ['weixin://dl/business/?t=1', false, true],
  ['javascript:alert(1)', false, false],
  [' JaVa\tScript:alert(1)//https://', false, false],
  ['data:text/html,<script>1</script>', false, false],
  ['file:///data/data/app/secrets', false, false],
  ['//example.com', false, false],
])('%j: shown inside the app %s, handed to the phone %s', (link, isShown, isHanded) => {
  expect([isWebAddress(link), mayHandToPhone(link)]).toEqual([isShown, isHanded])
})

// A kind counts only at the start, so `iniframe/` later in an address stays part of the target.
it.each([
  ['corvio://iniframe/https://a.cn/x', { kind: 'iniframe', target: 'https://a.cn/x' }],
  [
    'corvio://inappbrowser/https://a.cn/iniframe/',
    { kind: 'inappbrowser', target: 'https://a.cn/iniframe/' },
  ],
  ['corvio://eventmenu.saleList', { kind: 'state', target: 'eventmenu.saleList' }],
  ['corvio://', undefined],
  ['other://corvio://eventmenu.saleList', undefined],
])('reads the opening link %s', (link, meaning) => {
  expect(parseAppLink(link, 'corvio')).toEqual(meaning)
})
