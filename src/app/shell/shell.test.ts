/*
 * Runs the inline script of index.html in a bare VM context with made-up browser objects, and
 * checks where it leads a given user agent. The other tests need no page: they call the hash
 * builder and the parameter store directly.
 */
import { readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'
import { expect, test } from 'vitest'
import { createRouterParams, hashOf } from './routes'

/**
 * The `s` flag lets the dot cross line breaks. Only a script tag without attributes matches, and
 * the lazy group ends at its first closing tag. Without a match, the destructuring throws and no
 * test runs.
 */
const [, entryScript] = /<script>(.*?)<\/script>/s.exec(readFileSync('index.html', 'utf8'))!

/**
 * Plays one visit and tells its outcome as a text. `lacking` names a window property that is
 * overwritten with undefined; when it is omitted, the spread adds nothing.
 */
function openEntryPage(userAgent: string, lacking?: string) {
  const notice = { hidden: true }
  let target: string | undefined
  const document = {
    createElement: () => ({ noModule: false }),
    getElementById: () => notice,
    body: { removeChild() {} },
    // The script can put its own handler here. The empty one keeps the call below valid if it does
    // not.
    onreadystatechange: () => {},
  }
  runInNewContext(entryScript!, {
    navigator: { userAgent },
    window: { Proxy, customElements: {}, ...(lacking && { [lacking]: undefined }) },
    document,
    history: { replaceState: (...entry: string[]) => (target = entry[2]) },
    location: { replace: (address: string) => (target = address) },
  })
  // Nothing loads in this context, so the change of state has to be announced by hand.
  document.onreadystatechange()
  // An address wins over the notice, and the last address set wins over earlier ones.
  return target ?? (notice.hidden ? 'a blank page' : 'the notice')
}

const SHELL = 'main.html'
const ALONE = 'app_polyfill_index.html#/event/sign-in'

// The rows sit on both sides of each limit: on Android 8, Chrome 66 reaches the shell, 65 the page
// that stands alone, and 62 only the notice. Chrome 65 on a Mac still gets the shell.
test.each([
  ['Android 7.1.2; Chrome/90.0', undefined, ALONE],
  ['Android 8.0.0; Chrome/66.0', undefined, SHELL],
  ['Android 8.0.0; Chrome/65.0', undefined, ALONE],
  ['Android 10.0.1; Firefox/68', undefined, SHELL],
  ['iPhone OS 11_4 like Mac OS X', undefined, ALONE],
  ['iPhone OS 12_4 like Mac OS X', undefined, SHELL],
  ['Mac OS X 10_15_7; Chrome/65.0', undefined, SHELL],
  ['Android 10; Chrome/90.0', 'customElements', ALONE],
  ['Android 10; Chrome/90.0', 'Proxy', 'the notice'],
  ['Android 8.0.0; Chrome/62.0', undefined, 'the notice'],
])('the entry page leads "%s" (lacking %s) to %s', (userAgent, lacking, expected) => {
  expect(openEntryPage(userAgent, lacking)).toBe(expected)
})

// An empty query must not leave a question mark behind. URLSearchParams writes a space as a plus
// sign and an ampersand as %26.
test.each([
  [{ path: '/print/label' }, '#/print/label'],
  [{ path: '#/print', query: {} }, '#/print'],
  [{ path: '/print', query: { name: 'a b', id: '&' } }, '#/print?name=a+b&id=%26'],
])('the route %j has the address %s', (route, hash) => {
  expect(hashOf(route)).toBe(hash)
})

test('a page keeps only the parameters handed over last', () => {
  const store = createRouterParams()
  store.add({ name: 'label', params: { id: 1 }, query: {} })
  store.add({ name: 'label', params: { id: 2 }, query: {} })
  expect(store.get('label')?.params).toEqual({ id: 2 })
  store.del('label')
  expect(store.get('label')).toBeUndefined()
})
