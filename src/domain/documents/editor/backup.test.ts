/*
 * Checks that a backup is written during steady changes, found again under its own name once the
 * editor has ended, and read in the present form if it was kept in the former one.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { lastingStore } from '@/foundation/core/lastingStore'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { type Backup, leftBackupPlaces, newBackupPlace, useBackup } from './backup'

afterEach(() => void vi.useRealTimers())

const backupOf = (quantity: number): Backup => ({
  own: {},
  partyName: '',
  goodsGroup: [sampleLine({ quantity })],
  header: { businessTime: 0, remark: '', otherCost: 0 },
  pictures: [],
  keptAt: 0,
})

it('is less than a second behind an unbroken run of scans, and is offered once its editor is gone', async () => {
  vi.useFakeTimers()
  const place = newBackupPlace('backUpGoodsData')
  const quantity = ref(1)
  const editor = effectScope()
  editor.run(() =>
    useBackup(
      place,
      () => quantity.value,
      () => backupOf(quantity.value),
    ),
  )

  // Nine changes come 100 ms apart. The 400 ms timer set at the start fires among them, while one
  // restarted by each change would still be waiting.
  for (; quantity.value < 10; quantity.value++) await vi.advanceTimersByTimeAsync(100)
  expect(place.read()?.goodsGroup[0]?.quantity).toBeGreaterThan(0)
  // An open editor holds its place, so its backup is not offered.
  expect(await leftBackupPlaces('backUpGoodsData')).toEqual([])

  await vi.advanceTimersByTimeAsync(0)
  // A timer is still pending at 900 ms, and stopping the scope flushes it, which writes the
  // quantity of 10.
  editor.stop()
  const left = await leftBackupPlaces('backUpGoodsData')
  expect(left.map((kept) => kept.read())).toMatchObject([backupOf(10)])
  // The save key comes back with the backup, so an earlier save can still be asked about.
  expect(left[0]?.keys.ownKey).toBe(place.keys.ownKey)
  expect(await leftBackupPlaces('backUpPurchaseGoodsData')).toEqual([])
})

it('of the version before this one keeps what was typed to be paid and wiped off', async () => {
  const paying = { payments: [], entered: [], payer: { id: 0, name: '' }, chosen: 'amount' }
  const { header, ...backup } = backupOf(1)
  const former = { ...backup, header: { ...header, wipeZero: 0.5 }, payments: [], due: 9.5, paying }
  const { name } = newBackupPlace('backUpGoodsData')
  // No editor holds this name, so the text counts as left behind.
  await lastingStore.set(name, JSON.stringify({ ...former, keys: { ownKey: 'first' } }))
  const [left] = await leftBackupPlaces('backUpGoodsData')
  expect(left?.read()).toMatchObject({
    header: { wipeZero: { amount: 0.5, by: 'user' } },
    paying: { ...paying, due: 9.5 },
  })
})
