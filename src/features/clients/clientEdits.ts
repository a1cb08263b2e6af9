import { RequestError, type SaveTicket } from '@/foundation/core/http'
import { cut } from '@/foundation/core/numbers/exact'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import {
  checkRight,
  showAlert,
  showConfirm,
  showPrompt,
  toastShow,
  useSave,
} from '@/foundation/platform'
import { getClient, saveClient } from './api'
import type { OpeningDebt } from '@/domain/ledger/types'
import type { Client, SavedClient } from './types'

const MAX_OPENING_DEBT = 99_999_999.99

/** The back end's reason for refusing a client stays until it has been read. */
export const saveOrAlert: typeof saveClient = (client, options) =>
  saveClient(client, options).catch((error: unknown) => {
    if (error instanceof RequestError && error.kind === 'refused' && !error.reported) {
      error.reported = true
      void showAlert(error.message)
    }
    throw error
  })

// Both edits send the whole client. She is read anew first, so that what an open screen holds of
// her (points from before a sale) does not go back into the books.

/** Asks for her new points and saves them. Gives the saved client, or nothing. */
export async function editClientScore({ id, score }: Pick<Client, 'id' | 'score'>) {
  if (!checkRight('customerPoint', { alert: '无客户积分管理权限' })) return undefined
  const { saving, run } = useSave()
  let attempt: Promise<SavedClient | undefined> | undefined
  let known = score

  /** What she has earned or spent since the user was told would be undone. */
  async function confirmChanged(now: number | undefined, typed: number) {
    if (now === undefined || known === undefined || [known, typed].includes(now)) return
    known = now
    const question = `该客户的积分刚刚变为 ${now} ，仍要改为 ${typed} 吗？`
    if (!(await showConfirm(question, { buttons: ['取消', '继续保存'] })))
      throw new RequestError('dropped')
  }

  async function save(typed: number, ticket: SaveTicket) {
    const client = await getClient(id)
    await confirmChanged(client.score, typed)
    const saved = await saveOrAlert({ ...client, score: typed }, { ticket })
    toastShow('操作成功')
    return saved
  }

  await showPrompt('调整客户积分', {
    message: `当前积分为 ${score ?? '—'} ，请输入新的积分`,
    defaultText: String(score ?? ''),
    inputmode: 'numeric',
    maxlength: 9,
    buttons: ['取消', '确认'],
    check: (typed) => (/^\d+$/.test(typed) ? undefined : '请输入非负整数!'),
    async save(typed) {
      if (!saving.value) attempt = run((ticket) => save(Number(typed), ticket))
      return (await attempt) !== undefined
    },
  })
  return attempt
}

/** Gives the saved client, or nothing when the debt will not do (the user is told). */
export async function saveOpeningDebt(clientId: number, typed: OpeningDebt, ticket?: SaveTicket) {
  const amount = typed.initDebtAmount
  if (!Number.isFinite(amount)) return void toastShow('请输入正确的期初欠款金额')
  if (Math.abs(amount) > MAX_OPENING_DEBT) return void showAlert('输入金额超出范围')
  const debt = { ...typed, initDebtAmount: cut(amount, moneyPlaces()) }
  const saved = await saveOrAlert(await getClient(clientId), { debt, ticket })
  toastShow('操作成功')
  return saved
}
