import { inject, nextTick, onScopeDispose, ref, shallowRef } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import {
  hasStatusCode,
  isRequestFailure,
  type RequestError,
  type SaveTicket,
  StatusCode,
  unlessFailed,
} from '@/foundation/core/http'
import {
  goByName,
  isDialogOpen,
  markStale,
  replaceByName,
  reportFailure,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { toldInPlace } from '@/foundation/platform/toast'
import { useCodesFirst } from '@/foundation/services'
import { setting } from '@/domain/company/settings'
import { autoPrint } from '@/domain/printing/BluetoothPrintService'
import type { Collection } from '../online/useCollection'
import { markBooksStale } from '../staleMarks'
import type { SaveType } from '../types'
import { findBooked, tellOfLastAttempt } from './findBooked'
import { leaveSaved } from './leaveSaved'
import { askAsNew, isRefusedSave, openAsNewKey } from './lostDraft'
import { stillNamed } from './stillNamed'
import type { Check, EditedDocument, EditorKind, SavedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { LineList } from './useLineList'
import type { Payments } from './usePayments'
import type { Unsaved } from './useUnsaved'

type SavedLines = Pick<LineList, 'lateCodes' | 'isScanning' | 'takeCode'> &
  Partial<Pick<LineList, 'giveDefaultBatches'>>

/** What a kind does at each step of a save, in this order. */
export interface SaveSteps<Saved extends SavedDocument> {
  kind: EditorKind<Saved>
  /** Settles what is still being typed or looked up. False ends the save. */
  prepare?(): Promise<boolean>
  checks: readonly Check[]
  /**
   * A last question that may still change the document, such as a checkout's payment panel. It may
   * say yes with a pay code that was scanned meanwhile.
   */
  confirm?(save: { isDraft: boolean; payCode?: string }): Promise<boolean | { payCode?: string }>
  /** Gives the back end's reply, which `kind.toSaved` reads. */
  send(saveType: SaveType, ticket: SaveTicket, payCode?: string): Promise<unknown>
  /** Reads again what the back end may have refused because somebody else has changed it. */
  afterRefusal?(): Promise<void>
  /** Collects scan and card payments. Such a document stays a draft until they have come. */
  online?: Collection & {
    /** A draft that was opened, and paid without another save, as a save would have given it. */
    asSaved(opened: SavedDocument): Saved
  }
  /** Takes what the back end has given the document. It runs after every save that was booked. */
  take?(saved: Saved, save: { isDraft: boolean }): void
  /** Follows a draft save, in place of staying on the draft. */
  afterDraft?(saved: Saved): Promise<unknown>
  /** Comes between completing and leaving. It runs once, and its failure holds nobody back. */
  afterComplete?(saved: Saved): Promise<unknown>
  doneText(saved: Saved): string
  /** The editor stays until the document has its pictures, as its detail takes none. */
  waitsForPictures?: boolean
  /** Replaces the editor, and tells whether it did. Without it the document's detail follows. */
  showNext?(saved: Saved): Promise<boolean>
}

/** The one way from a tap on a save button to a draft, or to the screen after the editor. */
export function useSaveFlow<Saved extends SavedDocument>(
  editor: EditedDocument & {
    lines: SavedLines
    amounts?: Amounts
    paying?: Pick<Payments, 'readAccountsAgain'>
  },
  unsaved: Unsaved,
  steps: SaveSteps<Saved>,
) {
  const { store, header, saved, pictures, lines } = editor
  const { kind } = steps
  const { states, rights, numberKey, orderType } = kind.document
  const screen = useScreen()
  const lock = useSave({ kept: unsaved.place })
  /** Which of the two buttons is at work. */
  const working = ref<'draft' | 'complete'>()
  let completed: Saved | undefined
  let lastDraft: Saved | undefined
  let wasDraftSent = false
  /** The fingerprint of what this editor has sent last. */
  let lastSent: string | undefined
  /** The fingerprint of the order that the client was last asked to pay for. */
  let asCharged: string | undefined
  let arePicturesAttached = saved.value !== undefined
  /** It is completed, but its pictures have not reached it. */
  const withoutPictures = shallowRef<Saved>()
  const openAsNew = inject(openAsNewKey, undefined)

  async function uploadImages(document: Saved) {
    const imgIds = arePicturesAttached ? [] : pictures.value.map(({ imgId }) => imgId)
    try {
      if (imgIds.length > 0) await withSpinner(kind.picturesOf(document).attach(imgIds))
      arePicturesAttached = true
    } catch {
      toastShow('上传图片失败！')
    }
  }

  function takeDraft(draft: Saved) {
    const { id, ordersSn, optimisticLockVersion } = draft
    lastDraft = draft
    saved.value = { id, ordersSn, optimisticLockVersion }
    if (setting('autoRefreshDateSwitch')) header.businessTime = Date.now()
    steps.take?.(draft, { isDraft: true })
    store.markAsDraftLines()
    unsaved.place.renewKey()
    unsaved.dataBackUp()
    markStale('documents')
  }

  const showDetail = ({ ordersSn }: Saved) =>
    ordersSn && getUserAccResource(rights.view)
      ? replaceByName(states.detail, { [numberKey]: ordersSn })
      : replaceByName(states.editor())

  /** Printing may open the printer list, which has to lie over the next screen. */
  async function leave(done: Saved) {
    if (steps.waitsForPictures && !arePicturesAttached) {
      withoutPictures.value = done
      return screen.closeWindows()
    }
    const showNext = steps.showNext ?? showDetail
    const hasLeft = await leaveSaved({
      name: `${kind.document.texts.name} ${done.ordersSn} `,
      showNext: () => showNext(done),
      beforeRetry: () => uploadImages(done),
    })
    await lines.lateCodes.report()
    if (hasLeft && done.ordersSn && getUserAccResource(rights.print))
      void autoPrint({ orderType, sn: done.ordersSn })
  }

  // What is scanned while the next screen is on its way has come too late for this document.
  useCodesFirst(() => !!completed, lines.lateCodes.holdBack)

  // The answer may have come while the gesture lock covered the editor.
  screen.onReturn(() => completed && !working.value && leave(completed))

  // Whoever walks away from a payment that may still come is reminded by the next editor.
  onScopeDispose(() => steps.online?.isInDoubt() || unsaved.markCharged(false))

  async function finish(done: Saved, text = steps.doneText(done)) {
    completed = done
    lines.lateCodes.close()
    lock.ticket.pendingKey = undefined
    unsaved.close()
    steps.take?.(done, { isDraft: false })
    markBooksStale()
    toastShow(text, { duration: 'short' })
    await uploadImages(done)
    await steps.afterComplete?.(done).catch(reportFailure)
    if (screen.isShown.value) await leave(done)
  }

  /** This comes first: the checks would judge a document whose goods have left already. */
  async function isCompletedAlready(ticket: SaveTicket): Promise<boolean> {
    const found = await withSpinner(findBooked(kind, ticket, wasDraftSent))
    if (!found) return false
    if (found.isDraft) {
      takeDraft(found.saved)
      return false
    }
    if (lastSent === undefined || lastSent === unsaved.fingerprint.value) {
      await ticket.reportBookedEarlier()
      await finish(found.saved)
    } else {
      const { name } = kind.document.texts
      const { ordersSn } = found.saved
      await showAlert(
        `上次提交的${name} ${ordersSn} 已保存成功，但不包含之后的改动，请核对后补上。`,
      )
      await finish(found.saved, '已打开上次提交的单据')
    }
    return true
  }

  function isStillScanning(): boolean {
    if (lines.isScanning.value) toastShow('正在查找扫到的商品，请稍候再提交')
    return lines.isScanning.value
  }

  const amountDue = () => editor.amounts?.totalInvoiceAmount.value

  async function passesChecks(isDraft: boolean): Promise<boolean> {
    for (const check of steps.checks) {
      if (!(await check({ isDraft }))) return false
    }
    return true
  }

  /** Nothing is sent at another amount than the one that the user saw when she tapped. */
  async function isReady(isDraft: boolean, shownAmount?: number): Promise<boolean> {
    if (isStillScanning() || !((await steps.prepare?.()) ?? true)) return false
    await lines.giveDefaultBatches?.()
    await nextTick()
    const checked = unsaved.fingerprint.value
    const isSameAmount = amountDue() === shownAmount
    if (isSameAmount && !(await passesChecks(isDraft))) return false
    if (isSameAmount && checked === unsaved.fingerprint.value) return !isStillScanning()
    await showAlert('单据金额有变化，请核对后再提交')
    return false
  }

  /** With a pay code, also the empty one of a terminal, a completing save leaves a draft. */
  async function send(isDraft: boolean, ticket: SaveTicket, payCode?: string) {
    const staysDraft = isDraft || payCode !== undefined
    const draftSaveType = saved.value ? 'update' : 'insert'
    const saveType = isDraft ? draftSaveType : 'confirm'
    const sent = (lastSent = unsaved.fingerprint.value)
    editor.log('保存单据', { saveType, ordersSn: saved.value?.ordersSn })
    wasDraftSent = staysDraft
    if (!isDraft) lines.lateCodes.close()
    const reply = await withSpinner(steps.send(saveType, ticket, payCode))
    const answer = stillNamed(kind.toSaved(reply), saved.value)
    if (!staysDraft) return finish(answer)

    const isUntouched = sent === unsaved.fingerprint.value
    const staysAsCharged = isUntouched && (!isDraft || sent === asCharged)
    takeDraft(answer)
    unsaved.markCharged(!isDraft)
    if (isUntouched) unsaved.markSaved()
    asCharged = staysAsCharged ? unsaved.fingerprint.value : undefined
    if (isDraft) toastShow('保存成功！', { duration: 'short' })
    await uploadImages(answer)
    if (isDraft) await steps.afterDraft?.(answer)
  }

  /** The back end completes the draft by itself when the last of its money comes. */
  async function finishPaid() {
    const draft = lastDraft ?? (saved.value && steps.online?.asSaved(saved.value))
    if (draft) await finish(draft, '支付成功！')
  }

  /** Tells whether the draft is lost to the user, who then may go on with what it held. */
  async function isLeftAsNew(refusal: RequestError, ordersSn: string): Promise<boolean> {
    if (!openAsNew || editor.booked) return false
    const draft = `${kind.texts.draft} ${ordersSn}`
    const isWanted = await askAsNew(refusal, draft, () => kind.getState(ordersSn))
    if (isWanted === undefined) return false
    lines.lateCodes.reopen().forEach(lines.takeCode)
    if (isWanted && !isStillScanning() && ((await steps.online?.setAside()) ?? true)) {
      await openAsNew(unsaved.wholeBackup())
    }
    return true
  }

  /**
   * A colleague has changed the document, or completed the draft. This editor can store nothing any
   * more, but keeps what was entered while the user looks at what there is now.
   */
  async function offersNewer(refusal: RequestError, ordersSn: string): Promise<boolean> {
    if (!hasStatusCode(refusal, StatusCode.changedMeanwhile)) return false
    toldInPlace(refusal.message)
    const wantsToSee = await showConfirm(
      `${kind.document.texts.name} ${ordersSn} 刚被其他人处理过，这里的改动没有保存，请核对最新单据。`,
      { buttons: ['留在这里', '查看最新单据'] },
    )
    if (wantsToSee) await goByName(states.detail, { [numberKey]: ordersSn })
    return true
  }

  /** What was refused may rest on what a colleague has changed since it was read. */
  async function explainRefusal(refusal: RequestError) {
    const ordersSn = getUserAccResource(rights.view) ? saved.value?.ordersSn : undefined
    if (ordersSn && (await isLeftAsNew(refusal, ordersSn))) return
    if (ordersSn && (await offersNewer(refusal, ordersSn))) return
    const [stopped] = await withSpinner(
      Promise.all([
        unlessFailed(editor.paying?.readAccountsAgain() ?? Promise.resolve(undefined)),
        unlessFailed(steps.afterRefusal?.() ?? Promise.resolve()),
      ]),
    )
    toldInPlace(refusal.message)
    await showAlert(stopped ?? refusal.message)
  }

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
        if (!completed) lines.lateCodes.reopen().forEach(lines.takeCode)
      }
    })

  const isAsCharged = () => unsaved.fingerprint.value === asCharged

  /** The client has paid while the user was at something else. What she is asked is not pulled away. */
  async function finishLate(online: Collection) {
    if (completed || lines.isScanning.value || isDialogOpen()) return
    await work('complete', async () => {
      if (await online.isPaidMeanwhile(() => !isAsCharged())) await finishPaid()
    })
  }

  async function sendAndCollect(online: Collection, ticket: SaveTicket, payCode?: string) {
    let refusal: RequestError | undefined
    const isPaid = await online.collect({
      async save(code) {
        try {
          await send(false, ticket, code)
        } catch (error) {
          if (!isRefusedSave(error)) throw error
          refusal = error
        }
        return !refusal
      },
      payCode,
      finishLate: () => finishLate(online),
    })
    if (isPaid) await finishPaid()
    else if (refusal) throw refusal
  }

  const save = (purpose: 'draft' | 'complete', scanned?: string) =>
    work(purpose, async (ticket) => {
      const isDraft = purpose === 'draft'
      const shownAmount = amountDue()
      if (completed) {
        await uploadImages(completed)
        return leave(completed)
      }
      if (isStillScanning() || (await isCompletedAlready(ticket))) return
      const { online } = steps
      if (await online?.isPaidMeanwhile()) return finishPaid()
      if (!(await isReady(isDraft, shownAmount))) return
      const confirmed = (await steps.confirm?.({ isDraft, payCode: scanned })) ?? true
      if (!confirmed) return
      const payCode = confirmed === true ? scanned : confirmed.payCode
      // A payment panel may have stood open for minutes, and so may the question.
      if (steps.confirm && (await online?.isPaidMeanwhile())) return finishPaid()
      if (!isDraft && online?.nextTap(payCode === undefined && isAsCharged()) === 'ask') {
        if (!(await online.setAside())) return
        if (await online.isPaidMeanwhile()) return finishPaid()
      }
      await (!isDraft && online?.isDue()
        ? sendAndCollect(online, ticket, payCode)
        : send(isDraft, ticket))
    })

  /** For whoever leaves while it is not known what became of her last attempt. */
  async function settleLastAttempt() {
    const { ticket } = lock
    if (!ticket.pendingKey) return
    try {
      const booked = await withSpinner(findBooked(kind, ticket, wasDraftSent))
      if (booked) markBooksStale()
      await tellOfLastAttempt(kind, ticket, booked)
      ticket.pendingKey = undefined
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      await showAlert('还不能确认上次提交是否成功。恢复网络后再开单会先核对，请不要先重新录入。')
    }
  }

  const complete = () => save('complete')

  return {
    working,
    withoutPictures,
    giveUpPictures() {
      pictures.value = []
      return complete()
    },
    settleLastAttempt,
    saveDraft: () => save('draft'),
    complete,
    /** Completes it with a client's pay code that has been scanned already. */
    completeWith: (payCode: string) => save('complete', payCode),
  }
}

export type SaveFlow = ReturnType<typeof useSaveFlow>
