import { onScopeDispose, ref } from 'vue'
import type { RequestError, SaveTicket } from '@/foundation/core/http'
import { isDialogOpen, useSave, useScreen } from '@/foundation/platform'
import type { Collection } from '../online/useCollection'
import { isRefusedSave } from './lostDraft'
import type { SavableDocument, SaveSteps } from './saveSteps'
import type { SavedDocument } from './types'
import { useAttempts } from './useAttempts'
import { useCompletion } from './useCompletion'
import { useReadiness } from './useReadiness'
import { useRefusal } from './useRefusal'
import type { Unsaved } from './useUnsaved'

/** The one way from a tap on a save button to a draft, or to the screen after the editor. */
export function useSaveFlow<Saved extends SavedDocument>(
  editor: SavableDocument,
  unsaved: Unsaved,
  steps: SaveSteps<Saved>,
) {
  const { saved, pictures, lines } = editor
  const { online } = steps
  const screen = useScreen()
  const lock = useSave({ kept: unsaved.place })
  /** Which of the two buttons is at work. */
  const working = ref<'draft' | 'complete'>()

  const { isReady, isStillScanning, shown } = useReadiness(editor, unsaved, steps)
  const explainRefusal = useRefusal(editor, unsaved, steps, isStillScanning)
  const completion = useCompletion(editor, unsaved, steps, () => working.value !== undefined)
  const { complete, isCompleted } = completion
  const attempts = useAttempts(editor, unsaved, steps, completion)
  const { send, isAsCharged } = attempts

  if (unsaved.isCharged()) online?.doubtLastCharge()
  // Whoever walks away from a payment that may still come is reminded by the next editor.
  onScopeDispose(() => online?.isInDoubt() || unsaved.markCharged(false))

  const work = (purpose: 'draft' | 'complete', task: (ticket: SaveTicket) => Promise<unknown>) =>
    lock.run(async (ticket) => {
      working.value = purpose
      try {
        await task(ticket)
      } catch (error) {
        // A half-paid order has gone on to a page of its own.
        if (!isRefusedSave(error) || !screen.isAlive()) throw error
        await explainRefusal(error)
      } finally {
        working.value = undefined
        if (!isCompleted()) lines.lateCodes.reopen().forEach(lines.takeCode)
      }
    })

  /** The back end completes the draft by itself when the last of its money comes. */
  async function completePaid() {
    const draft = attempts.draft() ?? (saved.value && online?.asSaved(saved.value))
    if (draft) await complete(draft, '支付成功！')
  }

  /** The client has paid while the user was at something else. What she is asked is not pulled away. */
  async function completeLate({ isPaidMeanwhile }: Collection) {
    if (isCompleted() || lines.isScanning.value || isDialogOpen()) return
    await work('complete', async () => {
      if (await isPaidMeanwhile(() => !isAsCharged())) await completePaid()
    })
  }

  /**
   * Whoever has paid has bought it. Where that cannot be asked, she may have paid. It takes a while, and who
   * has left the editor meanwhile is asked nothing.
   */
  async function mayDelete() {
    let isUnpaid = false
    await work('complete', async () => {
      isUnpaid = !(await online?.isPaidMeanwhile())
      if (!isUnpaid) await completePaid()
    })
    return isUnpaid && screen.isShown.value
  }

  async function sendAndCollect(collection: Collection, ticket: SaveTicket, payCode?: string) {
    let refusal: RequestError | undefined
    const isPaid = await collection.collect({
      async save(code) {
        try {
          await send('charge', ticket, code)
        } catch (error) {
          if (!isRefusedSave(error)) throw error
          refusal = error
        }
        return !refusal
      },
      payCode,
      finishLate: () => completeLate(collection),
    })
    if (isPaid) await completePaid()
    else if (refusal) throw refusal
  }

  /** Completes the document, and first takes what of its money is due by scan or card. */
  async function completeOnline(collection: Collection, ticket: SaveTicket, payCode?: string) {
    if (collection.nextTap(payCode === undefined && isAsCharged()) === 'ask') {
      if (!(await collection.setAside())) return
      if (await collection.isPaidMeanwhile()) return completePaid()
    }
    await (collection.isDue()
      ? sendAndCollect(collection, ticket, payCode)
      : send('complete', ticket))
  }

  const save = (purpose: 'draft' | 'complete', scanned?: string) =>
    work(purpose, async (ticket) => {
      const isDraft = purpose === 'draft'
      const shownAtTap = shown()
      if (isCompleted()) return completion.leaveAgain()
      if (isStillScanning() || (await attempts.isCompletedAlready(ticket))) return
      if (await online?.isPaidMeanwhile()) return completePaid()
      if (!(await isReady(isDraft, shownAtTap))) return
      const confirmed = (await steps.confirm?.({ isDraft, payCode: scanned })) ?? true
      if (!confirmed) return
      const payCode = confirmed === true ? scanned : confirmed.payCode
      // A payment panel may have stood open for minutes, and so may the question.
      if (steps.confirm && (await online?.isPaidMeanwhile())) return completePaid()
      // What was scanned just before the panel came up has waited under it.
      if (isStillScanning()) return
      await (isDraft || !online ? send(purpose, ticket) : completeOnline(online, ticket, payCode))
    })

  return {
    working,
    withoutPictures: completion.withoutPictures,
    giveUpPictures() {
      pictures.value = []
      return save('complete')
    },
    settleLastAttempt: () => attempts.settleLastAttempt(lock.ticket),
    saveDraft: () => save('draft'),
    /** Completes a draft whose client has paid meanwhile, and answers false then. */
    mayDelete,
    complete: () => save('complete'),
    /** Completes it with a client's pay code that has been scanned already. */
    completeWith: (payCode: string) => save('complete', payCode),
  }
}

export type SaveFlow = ReturnType<typeof useSaveFlow>
