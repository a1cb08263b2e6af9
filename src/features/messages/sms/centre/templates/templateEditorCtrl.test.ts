/*
 * Checks the guard at the start of save: with an empty signature, the user gets a toast and
 * nothing reaches the API or the onSaved callback. The platform, the widgets and the API are
 * mocked, so the code under test is the editor's own logic.
 */
import { expect, it, vi } from 'vitest'
import { toastShow } from '@/foundation/platform'
import { saveTemplate } from '../../api'
import { type TemplateEditorProps, useTemplateEditor } from './templateEditorCtrl'

vi.mock('@/foundation/platform', () => ({
  toastShow: vi.fn(),
  // Runs the work at once and hands back its promise, so awaiting save waits for the whole
  // attempt.
  useSave: () => ({ run: (work: () => unknown) => work() }),
}))
vi.mock('@/foundation/widgets', () => ({
  useForm: () => ({ validate: () => true }),
  useUnsavedGuard: () => ({ markSaved: vi.fn() }),
}))
vi.mock('../../api')

it('stores no template while the company has no signature', async () => {
  const document = { variate: { typeList: [], nameList: [] } }
  const props = { document, category: {}, module: {}, signature: '' }
  const events = { area: () => null, onSaved: vi.fn() }
  const editor = useTemplateEditor(props as unknown as TemplateEditorProps, events)
  // Text is filled in so that an empty message cannot be what stops the save.
  editor.content.value = '大衣到店'
  await editor.save()
  expect(toastShow).toHaveBeenCalledWith('短信签名不能为空')
  expect(saveTemplate).not.toHaveBeenCalled()
  expect(events.onSaved).not.toHaveBeenCalled()
})
