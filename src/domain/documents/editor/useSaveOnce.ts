import { isRequestFailure } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { useCodesFirst } from '@/foundation/services'
import type { LineList } from './useLineList'

type Leave = () => Promise<unknown>

/** The next screen cannot load: the editor is still there, and looks as if nothing were saved. */
export function tellOfSaved(error: unknown): void {
  if (!isRequestFailure(error)) throw error
  toastShow('已保存成功，无需重新录入。网络恢复后再点一次即可查看')
}

/**
 * For an editor that closes with its save, and keeps nothing on the device: `save` gives the way to
 * the next screen once all is booked. Where that screen fails to load, the next tap only leads there.
 */
export function useSaveOnce(
  { lateCodes, takeCode }: Pick<LineList, 'lateCodes' | 'takeCode'>,
  /** False while the next screen edits the same document, and takes its codes itself. */
  isLastSave = () => true,
) {
  let leave: Leave | undefined
  // What is scanned while the next screen is on its way has come too late for this document.
  useCodesFirst(() => !!leave && isLastSave(), lateCodes.holdBack)

  return async (save: () => Promise<Leave | undefined>) => {
    lateCodes.close()
    try {
      leave ??= await save()
      await leave?.().catch(tellOfSaved)
    } finally {
      if (leave) await lateCodes.report()
      else lateCodes.reopen().forEach(takeCode)
    }
  }
}
