/*
 * Lets the user edit the debt a party had before the books began, and answers whether it was
 * saved. The right to pay is checked before the window opens, and the right to change business
 * time once a date has been chosen. The debt then goes to the caller's `save`, or else straight to
 * the ledger's API.
 */
import { openOpeningBalance } from '@/domain/accounts/pickers/openingBalance'
import type { SaveTicket } from '@/foundation/core/http'
import { getOffsetDayBegin, toDayjs } from '@/foundation/core/time/dates'
import { checkRight, toastShow, markStale } from '@/foundation/platform'
import { updateOpeningDebt } from '../api'
import type { PartyKind } from '../partyKind'
import type { Named, OpeningDebt } from '../types'

const DAYS_BACK = 90

/** Gives nothing when the debt was not saved, and has then told the user why. */
type SaveDebt = (debt: OpeningDebt, ticket: SaveTicket) => Promise<unknown>

export async function editOpeningDebt(
  kind: PartyKind,
  { id, name }: Named,
  { save }: { save?: SaveDebt } = {},
): Promise<boolean> {
  if (!checkRight(kind.rights.pay, { alert: kind.texts.openingDebtRefused })) return false

  const saveAlone: SaveDebt = async (debt, ticket) => {
    await updateOpeningDebt(kind, id, debt, ticket)
    toastShow('期初欠款修改成功')
    return true
  }

  const isSaved = await openOpeningBalance({
    label: '期初欠款',
    owner: name,
    hint: '开始记账前已欠的金额；有预存、预付款请填负数。',
    minDate: getOffsetDayBegin(Date.now(), -DAYS_BACK),
    async load() {
      const { initDebtAmount, initDebtTime, initDebtRemark } = (await kind.read(id)).openingDebt
      return { initAmount: initDebtAmount, initTime: initDebtTime, initRemark: initDebtRemark }
    },
    async save({ initAmount, initTime, initRemark }, ticket) {
      const alert = '您不具备数据补录权限,无法调整今日之前的欠款'
      const isToday = toDayjs(initTime).isSame(Date.now(), 'day')
      // Any day but today needs this further right. Giving undefined tells the window that nothing
      // was saved.
      if (!isToday && !checkRight('changeBusinessTime', { alert })) return undefined
      const debt = {
        initDebtAmount: initAmount,
        initDebtTime: initTime,
        initDebtRemark: initRemark,
      }
      return (save ?? saveAlone)(debt, ticket)
    },
  })
  // A caller's own `save` does not pass through `updateOpeningDebt`, so the balances are marked
  // here.
  if (isSaved && save) markStale('balances')
  return isSaved ?? false
}
