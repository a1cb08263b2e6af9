/*
 * Drives the transfer screen: it holds the entry, its pictures and the balances, books the
 * transfer and then clears the form for the next one. `save` checks the entry, books it, finishes
 * with the pictures and resets, in that order; a rejected booking throws before the reset, so what
 * was typed stays.
 */
import { reactive, shallowRef } from 'vue'
import { getAccounts } from '@/domain/accounts/api'
import { followClock } from '@/domain/accounts/followClock'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import { moneyAccounts } from '@/domain/documents/rules/payWays'
import { momentOf, unlessFailed } from '@/foundation/core/http'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { useLoad, useSave, useScreen } from '@/foundation/platform'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import { useUnsavedGuard } from '@/foundation/widgets'
import { bookTransfer, transferPictures } from '../chargeApi'
import { finishBooking, mayBook, passes, useBalances } from '../entry/booking'
import { findTransferProblem, toTransferForm } from '../rules/entries'
import type { TransferEntry } from '../types'

/**
 * A function, so that a reset takes the time of that moment. `amount` is named although undefined,
 * because `Object.assign` would otherwise leave the old amount in place.
 */
const blank = () => ({ amount: undefined, createTime: Date.now(), remark: '' })

export function useAccountTransfer() {
  const screen = useScreen<'eventmenu.accountTransfer'>()
  const entry = reactive<TransferEntry>({ ...blank(), fromAccount: screen.params.accounts })
  followClock(entry, () => !entry.amount)
  const pictures = shallowRef<AttachedPicture[]>([])
  const balances = useBalances()
  screen.onStale('balances', balances.reload)
  const { saving, run } = useSave()
  // These are the values the guard watches. A missing amount and 0 count as the same, so clearing
  // the field is no change; the accounts and the date are not watched.
  const { markSaved } = useUnsavedGuard(
    () => [entry.amount || 0, entry.remark, pictures.value],
    '本次转账还未保存，确定离开吗？',
  )

  const ready = useLoad(async () => {
    const accounts = await unlessFailed(getAccounts())
    // `??=` keeps an account that came with the params or was picked during the load. If the
    // accounts could not be read, none is preset, and the screen still becomes ready.
    entry.fromAccount ??= accounts && moneyAccounts(accountsOfStore(accounts))[0]
    return true
  })

  const save = () =>
    run(async (ticket) => {
      const places = moneyPlaces()
      if (!mayBook() || !passes(findTransferProblem(entry, places))) return
      // Undefined when no balance is known, and the form is then sent without one.
      const balance = balances.of(entry.fromAccount)
      // The clock time comes from the ticket of this save rather than from the form.
      const form = toTransferForm(entry, balance, { moment: momentOf(ticket), places })
      await finishBooking(
        await bookTransfer(form, ticket),
        pictures.value,
        transferPictures,
        '转账成功',
      )
      // The accounts stay, so that she sees what they hold now.
      Object.assign(entry, blank())
      // A new array, since a `shallowRef` does not notice changes inside the old one.
      pictures.value = []
      // Comes after the reset, when the watched values are blank again.
      markSaved()
    })

  return { entry, pictures, balances, ready, saving, save }
}
