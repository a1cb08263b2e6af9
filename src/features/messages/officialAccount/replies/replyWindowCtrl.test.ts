/*
 * Checks that a keyword reply counts as changed from the choice of another match type until it is
 * saved.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import type { AutoReply } from '../types'
import { useReplyWindow } from './replyWindowCtrl'

// The list comes back empty, so the controller finds nothing to merge with and sends its draft as
// it is. Saving echoes that draft, which then becomes the saved reply.
vi.mock('../api', () => ({
  getAutoReplyList: async () => ({ rows: [], total: 1 }),
  saveOrUpdateAutoReply: async (reply: AutoReply) => reply,
}))

const keyword: AutoReply = { id: 1, type: 3, replayKey: '价格', replayContent: '请来电' }

it.each([
  ['one with all members', { replayMate: 1, requestType: 'text' }],
  ['one that told little', {}],
])('%s counts as changed until its new way of matching is saved', async (_, told) => {
  const editor = effectScope().run(() => useReplyWindow({ ...keyword, ...told }, vi.fn(), vi.fn()))
  expect(editor?.isChanged()).toBe(false)
  if (editor) editor.matchType.value = 2
  expect(editor?.isChanged()).toBe(true)
  await editor?.save()
  expect(editor?.isChanged()).toBe(false)
})
