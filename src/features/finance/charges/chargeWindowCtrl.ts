/*
 * Runs the window that books a charge. The accounts and items are loaded first, then the keyboard
 * asks for the amount, and `save` checks the entry, books it, attaches the pictures and closes, in
 * that order. It closes with the account and the item just used, from which `useCharges` starts
 * the next charge.
 */
import { reactive, shallowRef, watch } from 'vue'
import { getFirstChoices } from '@/domain/accounts/api'
import { followClock } from '@/domain/accounts/followClock'
import { moneyAccounts } from '@/domain/documents/rules/payWays'
import type { Named } from '@/domain/ledger/types'
import { momentOf } from '@/foundation/core/http'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { useLoad, useSave, useWindow } from '@/foundation/platform'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import { useUnsavedGuard } from '@/foundation/widgets'
import { bookCharge, chargePictures } from '../chargeApi'
import { askAmount } from '../entry/askAmount'
import { finishBooking, passes, useBalances } from '../entry/booking'
import { amountLabelOf, findChargeProblem, toChargeRequest } from '../rules/entries'
import { type ChargeEntry, DIRECTION } from '../types'

/** The charge starts with them, where one may book to them. */
export interface ChargeWindowProps {
  account?: Named
  accountItem?: Named
}

/**
 * Matches by id and otherwise takes the first on offer: wanting 5 from 3 and 5 gives 5, wanting 8
 * gives 3. An empty offer gives undefined.
 */
const preferring = (wanted: Named | undefined, offered: Named[]) =>
  offered.find(({ id }) => id === wanted?.id) ?? offered[0]

export function useChargeWindow(
  props: ChargeWindowProps,
  close: (booked: ChargeWindowProps) => void,
) {
  const entry = reactive<ChargeEntry>({
    type: DIRECTION.income,
    createTime: Date.now(),
    remark: '',
  })
  followClock(entry, () => !entry.amount)
  const pictures = shallowRef<AttachedPicture[]>([])
  const balances = useBalances()
  const { saving, run } = useSave()
  // Caps the decimals at two: a setting of 4 gives 2, a setting of 0 stays 0. The keyboard, the
  // check and the request must all use this same value.
  const places = Math.min(2, moneyPlaces())

  // The window cannot be dismissed while a save is under way, so its outcome is still shown here.
  useWindow().beforeDismiss(async () => !saving.value)
  useUnsavedGuard(
    () => [entry.amount || 0, entry.remark, pictures.value],
    '本次记账还未保存，确定离开吗？',
  )

  const editAmount = () => askAmount(entry, amountLabelOf(entry), places)

  const choices = useLoad(async () => {
    const { accounts, items } = await getFirstChoices()
    entry.account = preferring(props.account, moneyAccounts(accounts))
    entry.accountItem = preferring(props.accountItem, items)
    return true
  })
  // Waits for the first choices before opening the keyboard; `once` keeps a later reload from
  // opening it again.
  watch(choices.data, editAmount, { once: true })

  const save = () =>
    run(async (ticket) => {
      if (!passes(findChargeProblem(entry, places))) return
      const request = toChargeRequest(entry, { moment: momentOf(ticket), places })
      // Pictures that fail to attach do not reject here, so the window closes all the same and the
      // charge is not booked twice.
      await finishBooking(
        await bookCharge(request, ticket),
        pictures.value,
        chargePictures,
        '记账成功',
      )
      close({ account: entry.account, accountItem: entry.accountItem })
    })

  return { entry, pictures, balances, choices, editAmount, saving, save }
}
