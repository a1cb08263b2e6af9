/*
 * Checks that the action runs only when all rights are held, and that otherwise the user sees the
 * given hint or the default one.
 */
import { expect, test, vi } from 'vitest'
import { filterAccessControl } from './accessControl'
import { toastShow } from './toast'

vi.mock('./toast', () => ({ toastShow: vi.fn() }))

test.each([
  [true, undefined, undefined],
  [[true, true], undefined, undefined],
  [[true, false], undefined, '请联系管理员获取权限'],
  [false, '没有查看权限', '没有查看权限'],
])('with the rights %j and the hint %s the user is told %s', (allowed, hint, told) => {
  // The mock is shared by the rows, so lastCall could still hold an earlier row's hint.
  vi.mocked(toastShow).mockClear()
  const action = vi.fn()
  filterAccessControl(action, allowed, hint)
  expect(action).toHaveBeenCalledTimes(told ? 0 : 1)
  expect(vi.mocked(toastShow).mock.lastCall?.[0]).toBe(told)
})
