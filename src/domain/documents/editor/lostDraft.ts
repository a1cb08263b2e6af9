import type { InjectionKey } from 'vue'
import { hasStatusCode, isRefused, RequestError, StatusCode } from '@/foundation/core/http'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { toldInPlace } from '@/foundation/platform/toast'
import { asNewLine } from '@/domain/lines/rules/lines'
import type { CombinedPay } from '../rules/payments'
import { ORDER_STATE, type OrderState } from '../types'
import type { Backup } from './backup'

/** Puts what an editor holds into a new document, in the editor's place. */
export const openAsNewKey: InjectionKey<(backup: Backup) => Promise<void>> = Symbol('openAsNew')

/** Another's change is told with an HTTP status of its own, but it is a refusal like any other. */
export const isRefusedSave = (error: unknown): error is RequestError =>
  isRefused(error) || hasStatusCode(error, StatusCode.changedMeanwhile)

/** For one who may see it: only a refusal to show it says that it is gone. */
async function readFate<Read>(read: () => Promise<Read>) {
  try {
    return await withSpinner(read())
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    return isRefused(error) ? 'deleted' : undefined
  }
}

export const isDeleted = async (read: () => Promise<unknown>) =>
  (await readFate(read)) === 'deleted'

interface LostDraft {
  /** Such as "草稿 XS01". */
  name: string
  getState: () => Promise<OrderState>
  /**
   * Somebody has ordered it, or this user has entered nothing: one that was changed still stands, and as
   * a new one too its goods would be booked twice.
   */
  staysOne?: boolean
}

/**
 * The save of a draft was refused. Where a colleague has deleted or changed that draft, this asks
 * whether to go on with what was entered as a new one; otherwise it gives nothing. One that she has
 * completed is none of these, or its goods would be booked twice.
 */
export async function askAsNew(
  refusal: RequestError,
  { name, getState, staysOne }: LostDraft,
): Promise<boolean | undefined> {
  const fate = await readFate(getState)
  const isChanged =
    fate === ORDER_STATE.draft && !staysOne && hasStatusCode(refusal, StatusCode.changedMeanwhile)
  if (fate !== 'deleted' && !isChanged) return undefined
  toldInPlace(refusal.message)
  const reason = isChanged ? '刚被其他人修改' : '已被删除'
  return showConfirm(`${name} ${reason}。是否将这里的内容转为新单据？`, {
    buttons: ['取消', '转为新单据'],
  })
}

interface SentDraft extends LostDraft {
  /** From then on the editor holds a new document. */
  forget: () => void
}

/**
 * For an editor that keeps nothing on the device: sends its document, and where its draft is lost,
 * sends it again as a new one if the user wants that.
 */
export async function sendOrAsNew<Answer>(
  send: () => Promise<Answer>,
  draft: SentDraft | undefined,
): Promise<Answer> {
  try {
    return await send()
  } catch (error) {
    if (!draft || !isRefusedSave(error)) throw error
    const isWanted = await askAsNew(error, draft)
    if (isWanted === undefined) throw error
    // The question has told her of the refusal.
    if (!isWanted) throw new RequestError('dropped')
    draft.forget()
    return send()
  }
}

/**
 * All that was entered, without what the back end had given the former draft. What a buyer had paid for
 * that one pays for no other, which is then paid as usual.
 */
export function asNewDocument({ saved, isCharged, paying, ...backup }: Backup): Backup {
  const isPrepaid = paying?.payments.some(({ mayBePrepaid }) => mayBePrepaid)
  const anew = (payments: readonly CombinedPay[]) =>
    payments.map(({ tradeStatus, payType, ...payment }) => ({ ...payment, combinedSn: '' }))
  return {
    ...backup,
    goodsGroup: backup.goodsGroup.map(asNewLine),
    paying:
      paying && !isPrepaid
        ? { ...paying, payments: anew(paying.payments), entered: anew(paying.entered) }
        : undefined,
  }
}
