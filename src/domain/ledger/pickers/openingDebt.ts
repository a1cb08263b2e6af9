import { openOpeningBalance } from '@/domain/accounts/pickers/openingBalance'
import { getClient } from '@/features/clients/api'
import type { OpeningDebt } from '@/features/clients/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import type { SaveTicket } from '@/foundation/core/http'
import { getOffsetDayBegin, toDayjs } from '@/foundation/core/time/dates'
import { updateClientDebt } from '../debtApi'
import { showAlert, toastShow, markStale } from '@/foundation/platform'

const DAYS_BACK = 90

/** Gives nothing when the debt was not saved, and has then told the user why. */
type SaveDebt = (debt: OpeningDebt, ticket: SaveTicket) => Promise<unknown>

export async function editOpeningDebt(
  { id, clientName }: { id: number; clientName: string },
  { save }: { save?: SaveDebt } = {},
): Promise<boolean> {
  if (!getUserAccResource('clientFinanceManReceipt')) {
    await showAlert('无客户收款权限，不能修改期初欠款')
    return false
  }

  const saveAlone: SaveDebt = async (debt, ticket) => {
    await updateClientDebt(id, debt, ticket)
    toastShow('期初欠款修改成功')
    return true
  }

  const isSaved = await openOpeningBalance({
    label: '期初欠款',
    owner: clientName,
    hint: '开始记账前已欠的金额；有预存款请填负数。',
    minDate: getOffsetDayBegin(Date.now(), -DAYS_BACK),
    async load() {
      const { initDebtAmount, initDebtTime, initDebtRemark } = await getClient(id)
      return { initAmount: initDebtAmount, initTime: initDebtTime, initRemark: initDebtRemark }
    },
    async save({ initAmount, initTime, initRemark }, ticket) {
      if (
        !toDayjs(initTime).isSame(Date.now(), 'day') &&
        !getUserAccResource('changeBusinessTime')
      ) {
        return void (await showAlert('您不具备数据补录权限,无法调整今日之前的欠款'))
      }
      const debt = {
        initDebtAmount: initAmount,
        initDebtTime: initTime,
        initDebtRemark: initRemark,
      }
      return (save ?? saveAlone)(debt, ticket)
    },
  })
  if (isSaved && save) markStale('balances')
  return isSaved ?? false
}
