/*
 * Reads the last call to a mocked `showToast` to check when an outage message joins a recent
 * success.
 */
import { showToast } from 'vant'
import { expect, it, vi } from 'vitest'
import { forgetDone, toastOutage, toastShow, toldInPlace } from './toast'

vi.mock('vant', () => ({ showToast: vi.fn(), closeToast: vi.fn() }))

const shown = () => vi.mocked(showToast).mock.lastCall?.[0]

it('a list that fails to load does not hide that the money was received', () => {
  toastShow('收款成功！', { duration: 'short' })
  toastOutage('网络连接失败')
  expect(shown()).toMatchObject({ message: '收款成功！\n网络连接失败' })
  // `latest` holds the bare outage text, not the joined one, so this matches, and the success,
  // still within its 2000 ms, returns.
  toldInPlace('网络连接失败')
  expect(shown()).toMatchObject({ message: '收款成功！' })
})

it('a save that fails does not pass for done because the one before it was', () => {
  toastShow('保存成功！', { duration: 'short' })
  forgetDone()
  toastOutage('服务器暂时无法处理')
  expect(shown()).toMatchObject({ message: '服务器暂时无法处理' })
})
