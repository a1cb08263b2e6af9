import { inject } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import {
  forgetListsIfRefused,
  hasStatusCode,
  type RequestError,
  StatusCode,
  unlessFailed,
} from '@/foundation/core/http'
import { goByName, showAlert, showConfirm, useScreen, withSpinner } from '@/foundation/platform'
import { toldInPlace } from '@/foundation/platform/toast'
import { ORDER_STATE } from '../types'
import { askAsNew, openAsNewKey } from './lostDraft'
import type { SavableDocument, SaveSteps } from './saveSteps'
import type { SavedDocument } from './types'
import type { Unsaved } from './useUnsaved'

/** Tells the user why a save was refused, and what she can do with all that she has entered. */
export function useRefusal<Saved extends SavedDocument>(
  { booked, saved, lines, heading, paying }: SavableDocument,
  unsaved: Unsaved,
  { kind, isOrdered, online, afterRefusal }: SaveSteps<Saved>,
  isStillScanning: () => boolean,
) {
  const { states, rights, numberKey, texts } = kind.document
  const openAsNew = inject(openAsNewKey, undefined)
  const screen = useScreen()

  /** A colleague has changed the draft, and this user nothing: she looks at it again. */
  async function isOpenedAnew(refusal: RequestError, ordersSn: string): Promise<boolean> {
    const hasOwnWork = booked || unsaved.isUnsaved.value || unsaved.isCharged()
    if (hasOwnWork || !hasStatusCode(refusal, StatusCode.changedMeanwhile)) return false
    const standing = await unlessFailed(withSpinner(kind.getStanding(ordersSn)))
    if (standing?.state !== ORDER_STATE.draft) return false
    toldInPlace(refusal.message)
    await showAlert(`${kind.texts.draft} ${ordersSn} 刚被其他人修改，请核对后再提交。`)
    return screen.replaceByName(states.editor(), { [numberKey]: ordersSn })
  }

  /** Tells whether the draft is lost to the user, who then may go on with what it held. */
  async function isLeftAsNew(refusal: RequestError, ordersSn: string): Promise<boolean> {
    if (!openAsNew || booked) return false
    const draft = `${kind.texts.draft} ${ordersSn}`
    const getState = async () => (await kind.getStanding(ordersSn)).state
    const isWanted = await askAsNew(refusal, { name: draft, getState, staysOne: isOrdered })
    if (isWanted === undefined) return false
    lines.lateCodes.reopen().forEach(lines.takeCode)
    if (isWanted && !isStillScanning() && ((await online?.setAside()) ?? true)) {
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
      `${texts.name} ${ordersSn} 刚被其他人处理过，这里的改动没有保存，请核对最新单据。`,
      { buttons: ['留在这里', '查看最新单据'] },
    )
    if (wantsToSee) await goByName(states.detail, { [numberKey]: ordersSn })
    return true
  }

  /** Tells which of the chosen warehouse and accounts are not offered any more. */
  async function readChoicesAgain(): Promise<string> {
    // The accounts are those of the warehouse's shop, so it comes first.
    const depot = await unlessFailed(heading.readDepotsAgain())
    const accounts = paying && (await unlessFailed(paying.readAccountsAgain()))
    return [depot, accounts].filter(Boolean).join('\n')
  }

  /** What was refused may rest on what a colleague has changed since it was read. */
  return async (refusal: RequestError) => {
    forgetListsIfRefused(refusal)
    const ordersSn = getUserAccResource(rights.view) ? saved.value?.ordersSn : undefined
    if (ordersSn && (await isOpenedAnew(refusal, ordersSn))) return
    if (ordersSn && (await isLeftAsNew(refusal, ordersSn))) return
    if (ordersSn && (await offersNewer(refusal, ordersSn))) return
    const [stopped] = await withSpinner(
      Promise.all([readChoicesAgain(), unlessFailed(afterRefusal?.() ?? Promise.resolve())]),
    )
    toldInPlace(refusal.message)
    await showAlert(stopped || refusal.message)
  }
}
