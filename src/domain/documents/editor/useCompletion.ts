import { shallowRef } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { reportFailure, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { useCodesFirst } from '@/foundation/services'
import { autoPrint } from '@/domain/printing/BluetoothPrintService'
import { markBooksStale } from '../staleMarks'
import { leaveSaved } from './leaveSaved'
import type { SavableDocument, SaveSteps } from './saveSteps'
import type { SavedDocument } from './types'
import type { Unsaved } from './useUnsaved'

/** Leads from a completed document to the next screen, once it has its pictures. */
export function useCompletion<Saved extends SavedDocument>(
  editor: SavableDocument,
  unsaved: Unsaved,
  steps: SaveSteps<Saved>,
  isBusy: () => boolean,
) {
  const { kind, saved, pictures, lines } = editor
  const { lateCodes } = lines
  const { states, rights, numberKey, orderType, texts } = steps.kind.document
  const screen = useScreen()
  let areAttached = saved.value !== undefined
  /** Nothing of it is sent any more. */
  let completed: Saved | undefined
  /** It waits for its pictures, which have not reached it. */
  const withoutPictures = shallowRef<Saved>()

  /** A new document gets its pictures with its first save. Later ones attach themselves. */
  async function attachPictures(document: SavedDocument) {
    const imgIds = areAttached ? [] : pictures.value.map(({ imgId }) => imgId)
    try {
      if (imgIds.length > 0) await withSpinner(kind.picturesOf(document).attach(imgIds))
      areAttached = true
    } catch {
      toastShow('上传图片失败！')
    }
  }

  const showDetail = ({ ordersSn }: Saved) =>
    ordersSn && getUserAccResource(rights.view)
      ? screen.replaceByName(states.detail, { [numberKey]: ordersSn })
      : screen.replaceByName(states.editor())

  /** Printing may open the printer list, which has to lie over the next screen. */
  async function leave(done: Saved) {
    if (steps.waitsForPictures && !areAttached) {
      withoutPictures.value = done
      return screen.closeWindows()
    }
    const showNext = steps.showNext ?? showDetail
    const hasLeft = await leaveSaved({
      back: screen.back,
      name: `${texts.name} ${done.ordersSn} `,
      showNext: () => showNext(done),
      beforeRetry: () => attachPictures(done),
    })
    await lateCodes.report()
    if (hasLeft && done.ordersSn && getUserAccResource(rights.print))
      void autoPrint({ orderType, sn: done.ordersSn })
  }

  // What is scanned while the next screen is on its way has come too late for this document.
  useCodesFirst(() => !!completed, lateCodes.holdBack)

  // The answer may have come while the gesture lock covered the editor.
  screen.onReturn(() => completed && !isBusy() && leave(completed))

  return {
    withoutPictures,
    attachPictures,
    isCompleted: () => completed !== undefined,
    async complete(done: Saved, text = steps.doneText(done)) {
      completed = done
      lateCodes.close()
      unsaved.place.keys.pendingKey = undefined
      unsaved.close()
      steps.take?.(done, { isDraft: false })
      markBooksStale()
      toastShow(text, { duration: 'short' })
      await attachPictures(done)
      await steps.afterComplete?.(done).catch(reportFailure)
      if (screen.isShown.value) await leave(done)
    },
    /** For an editor that has stayed, for its pictures or because the next screen did not load. */
    async leaveAgain() {
      if (!completed) return
      await attachPictures(completed)
      await leave(completed)
    },
  }
}

export type Completion<Saved extends SavedDocument> = ReturnType<typeof useCompletion<Saved>>
