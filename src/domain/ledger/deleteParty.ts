import { showConfirm, withSpinner } from '@/foundation/platform'
import { tellWhyKept } from '@/foundation/services/links/links'

/** Asks first, and tells whether the party is gone. `request` gives false when dealings keep it. */
export async function deleteParty(noun: string, request: () => Promise<boolean>): Promise<boolean> {
  const options = { buttons: ['取消', '确认'], danger: true } as const
  if (!(await showConfirm(`您确认要删除该${noun}?`, options))) return false
  if (await withSpinner(request())) return true
  await tellWhyKept(`删除失败，不能删除已发生业务来往的${noun}`)
  return false
}
