/*
 * Reads a charge or a transfer back from its flow rows and lets the user correct it. Loading gives
 * the first row as the record, along with all rows and the pictures. Each correction turns that
 * into a reactive entry, and both share the unsaved guard, the balances and the booking settings.
 * A charge is saved with its lock version and the screen stays. A transfer has no version to send,
 * so its rows are read again and merged with the entry before it is sent.
 */
import { reactive, shallowRef } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import {
  keepBoth,
  reportFailure,
  showAlert,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { deepCopy } from '@/foundation/core/collections/records'
import { useUnsavedGuard } from '@/foundation/widgets'
import { chargePictures, transferPictures, updateCharge, updateTransfer } from '../chargeApi'
import { mayBook, passes, useBalances } from '../entry/booking'
import { getRecordsOfNumber } from '../flowApi'
import {
  findChargeProblem,
  findTransferProblem,
  toChargeRequest,
  toTransferForm,
} from '../rules/entries'
import { isTransfer, netOf, unnamed } from '../rules/records'
import { type ChargeEntry, DIRECTION, type FinanceRecord, type TransferEntry } from '../types'
import { isOfOtherStore } from './isOfOtherStore'
import { keepUnsaved, type UnsavedChanges } from './unsavedChanges'

/** Neither kind has a request of its own: it is read from its rows in the flow. */
async function readRows(businessSn: string) {
  const rows = await getRecordsOfNumber(businessSn)
  const [record] = rows
  // Everything after this relies on a first row, so a number without rows ends here as a refusal.
  if (!record) throw new RequestError('refused', { message: '获取数据出错！' })
  return { record, rows }
}

export async function loadChargeOrTransfer(businessSn: string) {
  const { record, rows } = await readRows(businessSn)
  const picturesApi = (isTransfer(record) ? transferPictures : chargePictures)(businessSn)
  // A failure to list the pictures is reported but does not keep the record from being shown.
  return {
    record,
    rows,
    picturesApi,
    pictures: (await picturesApi.list().catch(reportFailure)) ?? [],
  }
}

export type StoredCharge = Awaited<ReturnType<typeof loadChargeOrTransfer>>

/** What correcting a charge and a transfer have in common. Pictures are changed at once. */
function useCorrection<Entry extends object>(
  stored: StoredCharge,
  entry: Entry,
  unsaved: UnsavedChanges<Entry>,
) {
  const guard = useUnsavedGuard(() => entry)
  keepUnsaved(unsaved, {
    isDirty: guard.isDirty,
    read: () => entry,
    // The values are copied into the same reactive object, because the guard and the save hold on
    // to it. Replacing it would leave them with the old one.
    write: (changed) => Object.assign(entry, changed),
  })
  const balances = useBalances()
  useScreen().onStale('balances', balances.reload)
  return {
    ...guard,
    ...useSave(),
    balances,
    pictures: shallowRef(stored.pictures),
    booking: {
      moment: stored.record.createTime ?? Date.now(),
      places: moneyPlaces(),
    },
  }
}

const accountOf = (row?: FinanceRecord) => row?.account ?? unnamed(row?.accountId)

function amountOf(record: FinanceRecord) {
  const net = netOf(record)
  // A missing or zero net is passed on as it is. Otherwise the sign is dropped, so -25 gives 25.
  return net && Math.abs(net)
}

export function useChargeCorrection(stored: StoredCharge, unsaved: UnsavedChanges<ChargeEntry>) {
  const { record } = stored
  const { businessSn, optimisticLockVersion, createTime, remark } = record
  const entry = reactive<ChargeEntry>({
    type: (netOf(record) ?? 0) > 0 ? DIRECTION.income : DIRECTION.expense,
    amount: amountOf(record),
    account: accountOf(record),
    accountItem: record.accountItem ?? unnamed(record.businessItem),
    createTime: createTime ?? undefined,
    remark,
  })
  const { run, markSaved, booking, ...shown } = useCorrection(stored, entry, unsaved)

  const save = () =>
    run(async (ticket) => {
      if (!mayBook() || !passes(findChargeProblem(entry, booking.places))) return
      // It is the account the record was stored with that counts, not the one chosen in the entry
      // since.
      if (await isOfOtherStore(record.accountId)) {
        return showAlert('不允许修改或更新其他门店结算账户的流水记录')
      }
      const request = toChargeRequest(entry, booking)
      await updateCharge({ ...request, businessSn, optimisticLockVersion }, ticket)
      // Reached only when the update has gone through. After an error or an early return the entry
      // still counts as unsaved.
      markSaved()
      toastShow('更新记账单成功', { duration: 'short' })
    })

  return { ...shown, entry, save }
}

function transferOf({ record, rows }: Pick<StoredCharge, 'record' | 'rows'>): TransferEntry {
  // The row that lost money names the source and the one that gained it the target. Rows of -200
  // and 200 make a transfer of 200 from the first account to the second.
  return {
    fromAccount: accountOf(rows.find((row) => (netOf(row) ?? 0) < 0)),
    toAccount: accountOf(rows.find((row) => (netOf(row) ?? 0) > 0)),
    amount: amountOf(record),
    createTime: record.createTime ?? undefined,
    remark: record.remark,
  }
}

export function useTransferCorrection(
  stored: StoredCharge,
  unsaved: UnsavedChanges<TransferEntry>,
) {
  const { back } = useScreen()
  const { businessSn } = stored.record
  const opened = transferOf(stored)
  // The entry is a deep copy, so editing it leaves `opened` as it was read. The merge in save
  // needs that untouched state to tell the user's changes from a colleague's.
  const entry = reactive(deepCopy(opened))
  const { run, markSaved, booking, ...shown } = useCorrection(stored, entry, unsaved)

  /** Any answer closes the screen. Without one it stays, so that she can try again. */
  const save = () =>
    run(async (ticket) => {
      if (!mayBook() || !passes(findTransferProblem(entry, booking.places))) return
      // Its request knows no version, by which the back end could refuse to undo a colleague's changes.
      const whole = await keepBoth(transferOf(await readRows(businessSn)), opened, entry)
      // The merged transfer can join fields from two people, so passing the check on the entry
      // alone is not enough.
      if (!passes(findTransferProblem(whole, booking.places))) return
      const form = toTransferForm(whole, shown.balances.of(whole.fromAccount), booking)
      try {
        await updateTransfer({ ...form, businessSn }, ticket)
        toastShow('更新转账单成功', { duration: 'short' })
      } catch (error) {
        // A refusal is an answer: it is reported, and the screen closes as after a success. Other
        // errors are thrown on, which skips the closing and keeps the entry unsaved.
        if (!(error instanceof RequestError) || error.kind !== 'refused') throw error
        reportFailure(error)
      }
      // Comes before leaving, as the guard counts the entry as changed until then.
      markSaved()
      await back()
    })

  return { ...shown, entry, save }
}
