import { useScreen } from '@/foundation/platform'
import { useCodesFirst } from '@/foundation/services'
import { leaveSaved } from './leaveSaved'
import type { LineList } from './useLineList'

type Leave = () => Promise<boolean>

/**
 * For an editor that closes with its save, and keeps nothing on the device: `save` gives the way to
 * the next screen once all is booked, and no later tap saves it again.
 */
export function useSaveOnce(
  { lateCodes, takeCode }: Pick<LineList, 'lateCodes' | 'takeCode'>,
  /** False while the next screen edits the same document, and takes its codes itself. */
  isLastSave = () => true,
) {
  const { back } = useScreen()
  let leave: Leave | undefined
  // What is scanned while the next screen is on its way has come too late for this document.
  useCodesFirst(() => !!leave && isLastSave(), lateCodes.holdBack)

  return async (save: () => Promise<Leave | undefined>) => {
    lateCodes.close()
    try {
      leave ??= await save()
      if (leave) await leaveSaved({ back, showNext: leave })
    } finally {
      if (leave) await lateCodes.report()
      else lateCodes.reopen().forEach(takeCode)
    }
  }
}
