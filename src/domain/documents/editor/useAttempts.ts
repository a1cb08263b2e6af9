import { isRequestFailure, type SaveTicket } from '@/foundation/core/http'
import { markStale, showAlert, toastShow, withSpinner } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { markBooksStale } from '../staleMarks'
import { findBooked, tellOfLastAttempt } from './findBooked'
import { fateOf, savedAsDraft, type SavePurpose, type SaveStanding } from './saveStanding'
import type { SavableDocument, SaveSteps } from './saveSteps'
import { stillNamed } from './stillNamed'
import type { SavedDocument } from './types'
import type { Completion } from './useCompletion'
import type { Unsaved } from './useUnsaved'

/** Sends a document, and finds out what became of the last attempt before the next one leaves. */
export function useAttempts<Saved extends SavedDocument>(
  editor: SavableDocument,
  unsaved: Unsaved,
  steps: SaveSteps<Saved>,
  { complete, attachPictures }: Completion<Saved>,
) {
  const { store, header, saved, lines } = editor
  const { kind } = steps
  const { fingerprint } = unsaved
  let standing: SaveStanding<Saved> = {}

  /** Tells whether it is all that the editor holds. */
  function takeDraft(draft: Saved): boolean {
    const isUntouched = standing.sent?.contents === fingerprint.value
    const { id, ordersSn, optimisticLockVersion } = draft
    saved.value = { id, ordersSn, optimisticLockVersion }
    if (setting('autoRefreshDateSwitch')) header.businessTime = Date.now()
    steps.take?.(draft, { isDraft: true })
    store.markAsDraftLines()
    unsaved.place.renewKey()
    unsaved.dataBackUp()
    markStale('documents')
    standing = savedAsDraft(standing, draft, isUntouched ? fingerprint.value : undefined)
    return isUntouched
  }

  const findLastAttempt = (ticket: SaveTicket) => {
    const wasDraft = standing.sent && standing.sent.purpose !== 'complete'
    return withSpinner(findBooked(kind, ticket, wasDraft))
  }

  /** This comes first: the checks would judge a document whose goods have left already. */
  async function isCompletedAlready(ticket: SaveTicket): Promise<boolean> {
    const found = await findLastAttempt(ticket)
    const fate = fateOf(ticket, found, standing, fingerprint.value)
    switch (fate.is) {
      case 'completed':
        await ticket.reportBookedEarlier()
        await complete(fate.saved)
        return true
      case 'completedWithoutChanges':
        await showAlert(
          `上次提交的${kind.document.texts.name} ${fate.saved.ordersSn} 已保存成功，但不包含之后的改动，请核对后补上。`,
        )
        await complete(fate.saved, '已打开上次提交的单据')
        return true
      case 'draft':
        takeDraft(fate.saved)
        return false
      // The ticket asks the user before it sends again what may have been booked.
      default:
        return false
    }
  }

  async function send(purpose: SavePurpose, ticket: SaveTicket, payCode?: string) {
    const isDraft = purpose === 'draft'
    const draftSaveType = saved.value ? 'update' : 'insert'
    const saveType = isDraft ? draftSaveType : 'confirm'
    editor.log('保存单据', { saveType, ordersSn: saved.value?.ordersSn })
    standing = { ...standing, sent: { purpose, contents: fingerprint.value } }
    if (!isDraft) lines.lateCodes.close()
    const reply = await withSpinner(steps.send(saveType, ticket, payCode))
    const answer = stillNamed(kind.toSaved(reply), saved.value)
    if (purpose === 'complete') return complete(answer)

    const isWhole = takeDraft(answer)
    unsaved.markCharged(!isDraft)
    if (isWhole) unsaved.markSaved()
    if (isDraft) toastShow('保存成功！', { duration: 'short' })
    await attachPictures(answer)
    if (isDraft) await steps.afterDraft?.(answer)
  }

  /** For whoever leaves while it is not known what became of her last attempt. */
  async function settleLastAttempt(ticket: SaveTicket) {
    if (!ticket.pendingKey) return
    try {
      const found = await findLastAttempt(ticket)
      if (found) markBooksStale()
      await tellOfLastAttempt(kind, ticket, found)
      ticket.pendingKey = undefined
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      await showAlert('还不能确认上次提交是否成功。恢复网络后再开单会先核对，请不要先重新录入。')
    }
  }

  return {
    send,
    isCompletedAlready,
    settleLastAttempt,
    /** As the back end has answered it last. */
    draft: () => standing.draft,
    /** The order is what the client was last asked to pay for. */
    isAsCharged: () => standing.charged === fingerprint.value,
  }
}
