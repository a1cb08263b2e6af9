/*
 * Checks the progress line on both sides of the 300-recipient limit and for a last, smaller batch.
 */
import { expect, it } from 'vitest'
import { progressText } from './smsBatches'

it.each([
  [0, 300, '发送中...'],
  [0, 301, '正在发送第1至300位客户，请稍后...'],
  [300, 301, '正在发送第301位客户，请稍后...'],
  [300, 650, '正在发送第301至600位客户，请稍后...'],
  [600, 650, '正在发送第650位客户，请稍后...'],
])('after %d of %d it says %s', (sent, count, text) => expect(progressText(sent, count)).toBe(text))
