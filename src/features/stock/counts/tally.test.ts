/*
 * Runs the tally of one sub-order against mocked ports and checks what it saves, keeps on the
 * device, deletes and shows. Each test opens its own tally with `opened`, changes it, and compares
 * the saves noted in `sent`, the calls of the mocks and the totals. A mocked answer has to be in
 * place before the step that uses it, and `settled` or `flush` comes before a look at `sent`, as a
 * change does not wait for its save. Figures that `read` gives stand for what other devices have
 * done meanwhile.
 */
import { expect, it, vi } from 'vitest'
import { diraServices, RequestError } from '@/foundation/core/http'
import { moveBatches } from './countEdit/moveCount'
import { rejoined, savedLines, toCountedGoods, withQuantity } from './rules/counted'
import { createTally, type TallyPorts } from './tally'
import type { CountedGoods } from './types'

const [PIECE, BOX] = [1, 2]
const BATCH = { batchId: 7, batchSn: 'B7', batchSnNumber: 0 }

/**
 * An empty `pieces` means not counted, which differs from 0: it yields no saved line. The box is
 * listed first on purpose or not, the piece ends up at index 0, as the main unit is sorted to the
 * front, and tests below rely on that place.
 */
function goods(goodsSn: string, pieces: number | '' = '') {
  const unitList = [
    { unitId: BOX, unit: '箱', rate: 12, main: 0 as const, number: '' as const },
    { unitId: PIECE, unit: '个', rate: 1, main: 1 as const, number: pieces },
  ]
  return toCountedGoods({ goodsSn, categoryId: 5, unitList }, 1, 2)
}

/** The sub-order holds 3 of A, and 10 of goods that are not loaded. */
function opened(own: Partial<TallyPorts> = {}) {
  // One text for each save that the default mock takes, with quantities in main units: 2 boxes of
  // A in batch B7 read "AB7=24". A save replaced by a one-time mock leaves no text.
  const sent: string[] = []
  const describe = (all: readonly CountedGoods[]) =>
    all.flatMap(savedLines).map((line) => `${line.goodsSn}${line.batchSn}=${line.number}`)
  const ports = {
    read: vi.fn<TallyPorts['read']>(async () => []),
    save: vi.fn(async (all: readonly CountedGoods[]) => void sent.push(describe(all).join())),
    deleteLines: vi.fn(async () => {}),
    deleteGoods: vi.fn(async () => {}),
    keep: vi.fn<TallyPorts['keep']>(async () => {}),
    drop: vi.fn(async () => {}),
    isOffline: () => false,
    reportFailure: vi.fn(),
  }
  const totals = { unitNumber: 13, number: 13 }
  // The 3 under category 5 is the quantity of A, not a number of SKUs.
  const start = { rows: [goods('A', 3)], records: 2, totals, categories: new Map([[5, 3]]) }
  const tally = createTally(start, { ...ports, ...own })
  // B is known but not counted, so it can be changed and is not yet in the totals.
  tally.learn([goods('B')])
  const set = (goodsSn: string, unitId: number, quantity: number) =>
    tally.change(goodsSn, (now) => withQuantity(now, unitId, quantity))
  return { tally, ports, sent, set }
}

it('moves both totals by the change, sends a counted 0, and lets no late reply undo it', async () => {
  const { tally, sent, set } = opened()
  await set('A', BOX, 2)
  await set('B', PIECE, 0)
  // Brings the old figures, 3 pieces of A and nothing of B, after both were changed.
  tally.learn([goods('A', 3), goods('B')], 1)
  await tally.settled()
  expect(sent).toEqual(['A=3,A=24', 'B=0'])
  // Two boxes add 2 units and 2 × 12 = 24 main units to the 13. B, counted as 0, adds a SKU and no
  // quantity.
  expect(tally.totals.value).toEqual({ unitNumber: 15, number: 37, goodsCount: 3 })
  await tally.remove('A')
  // B still belongs to the category with its 0, so the entry stays until B is removed too.
  expect([tally.order.value, tally.categories.get(5)]).toEqual([['B'], 0])
  await tally.remove('B')
  expect(tally.categories.has(5)).toBe(false)
})

it('never has two saves under way, and ends with the latest quantity', async () => {
  const { tally, ports, sent, set } = opened()
  // Replaced by the real resolver once the first save is called, which then hangs until the test
  // answers it.
  let answer = () => {}
  ports.save.mockImplementationOnce(
    () => new Promise((resolve) => (answer = () => resolve(undefined))),
  )
  for (const quantity of [4, 5, 6]) await set('A', PIECE, quantity)
  expect(ports.save).toHaveBeenCalledTimes(1)
  answer()
  await tally.settled()
  // The 4 went to the held save, which notes nothing, and 5 was overtaken by 6 while that save was
  // open.
  expect(sent).toEqual(['A=6'])
})

it('marks a failed save, and sends it again before a draft', async () => {
  const { tally, ports, sent, set } = opened()
  ports.save.mockRejectedValueOnce(new RequestError('noReply'))
  await set('A', PIECE, 4)
  await tally.settled()
  expect(tally.hasFailed('A')).toBe(true)
  // The failed line goes out before the draft is written, as a draft without it would lack the 4.
  await tally.conclude(async () => void sent.push('draft'))
  expect([sent, tally.hasFailed('A'), tally.isChanged.value]).toEqual([
    ['A=4', 'draft'],
    false,
    false,
  ])
})

it('offline, takes back what the device refuses, and keeps the rest there until a draft is saved', async () => {
  const { tally, ports, sent, set } = opened({ isOffline: () => true })
  const seen = () => [tally.totals.value.number, tally.isChanged.value]
  let whileWriting: unknown[] = []
  ports.keep.mockImplementationOnce(async () => {
    // Gives way once, so that the totals are read while the change is shown but not yet written.
    await Promise.resolve()
    whileWriting = seen()
    throw new Error('full')
  })
  await expect(set('A', PIECE, 9)).rejects.toThrow('full')
  // 13 - 3 + 9 = 19 during the write; the failure then brings back 13.
  expect(whileWriting).toEqual([19, true])
  expect(seen()).toEqual([13, false])
  await set('B', PIECE, 1)
  expect([sent, tally.totals.value.number]).toEqual([[], 14])
  await expect(tally.conclude(() => Promise.reject(new Error('lost')))).rejects.toThrow()
  expect(ports.drop).not.toHaveBeenCalled()
  await tally.conclude(async () => {})
  // A is not named, as its change was refused and taken back. The draft that failed before must
  // not have dropped B.
  expect(ports.drop).toHaveBeenCalledWith(['B'])
})

// She goes from 3 to 5, so 2 is added to another device's figure: 10 + 5 - 3 = 12. With no line in
// the cloud her 5 stands whole. After the lower figure the tally is expected not to agree, even
// with its own rows and totals.
it.each([
  ['nothing new', 3, 'A=5', true],
  ['more, from another device', 10, 'A=12', true],
  ['the same figure, from another device', 5, 'A=7', true],
  ['less, which another device has given up', 1, 'A=3', false],
  ['no line', '', 'A=5', true],
] as const)('saves 2 more where the cloud has %s by then', async (_, pieces, line, agrees) => {
  const { tally, ports, sent, set } = opened()
  // Z comes first, so the answer has to be matched by SKU and not by position.
  ports.read.mockResolvedValue([goods('Z', 10), goods('A', pieces)])
  await set('A', PIECE, 5)
  await tally.settled()
  expect(sent).toEqual([line])
  const rows = [goods('A', Number(line.slice(2)))]
  const { goodsCount: records, ...totals } = tally.totals.value
  expect(tally.agreesWith({ rows, records, totals, categories: new Map() })).toBe(agrees)
})

// Columns: what happened to the first change, the quantity counted last, the cloud's figure on
// restoring, and the result. Unsent, 20 gives 20 + 5 - 3 = 22, and 2 with a count of 0 gives -1,
// raised to 0. Once 5 was sent, that is the base: 30 + 5 - 5 = 30, and a line that has gone stays
// away, as nothing is left to add.
it.each([
  ['what it held before', undefined, 5, 3, 5],
  ['a figure of another device', undefined, 5, 20, 22],
  ['a lower figure, though never below 0', undefined, 0, 2, 0],
  ['nothing, as another device has removed the goods', undefined, 5, '', 2],
  ['nothing, which it stays without more', 'sent', 5, '', undefined],
  ['what was sent', 'sent', 7, 5, 7],
  ['a figure that came after what was sent', 'sent', 5, 30, 30],
  ['what was sent, though no answer came', 'noReply', 7, 5, 7],
  ['what it held before a save that was lost', 'noReply', 7, 3, 7],
  ['nothing after her own removal, whose answer was lost', 'removed', 5, '', undefined],
  ['what a removal that was lost has left', 'removed', 5, 3, 5],
  ['nothing while she moves what a draft has saved to a batch', 'moved', 5, '', 3],
] as const)('adds a kept record to %s', async (_, outcome, counted, now, total) => {
  // Deletes that do not end show what the device holds if the app stops halfway. For that reason
  // the removal and the move below are not awaited.
  const never = () => new Promise<void>(() => {})
  const { tally, ports, set } = opened({
    isOffline: () => true,
    deleteGoods: never,
    deleteLines: never,
  })
  if (outcome !== 'moved') await set('A', PIECE, 5)
  if (outcome === 'noReply') ports.save.mockRejectedValueOnce(new RequestError(outcome))
  if (outcome === 'removed') void tally.remove('A')
  else if (outcome === 'moved') void tally.setBatch('A', BATCH)
  else if (outcome) await tally.flush().catch(() => undefined)
  // A 5 in the table means no second change. In the moved row nothing is counted at all, so the
  // opening 3 is what comes back.
  if (counted !== 5) await set('A', PIECE, counted)
  // A turn of the timer lets the pending writes reach `keep` before its last call is read.
  await new Promise((resolve) => setTimeout(resolve))
  const [kept] = ports.keep.mock.lastCall?.[0] ?? []
  const restored = kept && rejoined(kept, goods('A', now)).goods
  expect(restored?.unitList.map(({ quantity }) => quantity)).toEqual([total, undefined])
})

// Counting 4 instead of 3 makes the sum here 14 for 2 SKUs. A stored sum of 0 is accepted as none
// given, and Z, which is not loaded here, does not disturb the comparison.
it.each([
  ['what is known here', 4, 14, 2, true],
  ['no sum', 4, 0, 2, true],
  ['another quantity', 5, 14, 2, false],
  ['another sum', 4, 15, 2, false],
  ['further goods', 4, 14, 3, false],
])('after a draft, tells whether the cloud holds %s', async (_, pieces, sum, records, agrees) => {
  const { tally, set } = opened()
  await set('A', PIECE, 4)
  const totals = { unitNumber: sum, number: sum }
  const stored = { rows: [goods('A', pieces), goods('Z', 10)], records, totals }
  expect(tally.agreesWith({ ...stored, categories: new Map() })).toBe(agrees)
})

it('adds to the totals what another device has counted first, as soon as it is listed', async () => {
  const { tally } = opened()
  const totals = { unitNumber: 17, number: 17 }
  const page = { rows: [goods('Z', 10)], records: 3, totals }
  await tally.learnPage(async () => page)
  // Of the 3 SKUs in the page's count, A and Z are loaded, so the list is not complete.
  expect([tally.isComplete(), tally.totals.value]).toEqual([false, { ...totals, goodsCount: 3 }])
  tally.learn([goods('Y', 4)])
  tally.learn([goods('X', 1)])
  // A's 3, Z's 10 and Y's 4 already make up the 17, so Y adds nothing. X is a fourth SKU and
  // raises both sums by 1.
  expect(tally.totals.value).toEqual({ unitNumber: 18, number: 18, goodsCount: 4 })
})

it('follows the goods to the batch that another device has chosen', async () => {
  const { tally, ports, sent, set } = opened()
  await tally.setBatch('A', BATCH)
  const batch = { ...BATCH, batchId: 8, batchSn: 'B8' }
  ports.read.mockResolvedValue([{ ...goods('A', 4), batch }])
  await set('A', PIECE, 4)
  await tally.settled()
  // The second save goes to B8 and counts on from the figure there: 4 + 4 - 3 = 5.
  expect(sent).toEqual(['AB7=3', 'AB8=5'])
  const { goodsCount: records, ...totals } = tally.totals.value
  expect(tally.agreesWith({ rows: [], records, totals, categories: new Map() })).toBe(false)
  ports.read.mockResolvedValue([{ ...goods('A', 5), batch: BATCH }])
  await tally.remove('A')
  // The goods lie in B7 again by now, so the delete has to name that batch and not the B8 last
  // known here.
  expect(ports.deleteGoods).toHaveBeenCalledWith(expect.objectContaining({ batch: BATCH }))
  expect(tally.totals.value.number).toBe(10)
})

it('shows what came from another device, and adds a scan that waits to it', async () => {
  const { tally, sent, set } = opened()
  await set('B', PIECE, 1)
  const totals = { unitNumber: 9, number: 9 }
  const stored = { rows: [goods('A', 9)], records: 1, totals, categories: new Map([[5, 9]]) }
  const saved = tally.conclude(async () => tally.takeOver(stored))
  // Works on the quantity at the time it runs. A fixed figure would overwrite what the draft
  // brings in.
  const addOne = (now: CountedGoods) =>
    withQuantity(now, PIECE, (now.unitList[0]?.quantity ?? 0) + 1)
  await Promise.all([saved, tally.change('A', addOne), tally.change('B', addOne)])
  await tally.settled()
  // Both scans wait for the draft and build on what it took over: A goes from 9 to 10, while B,
  // which the stored count lacks, starts again at 1 and does not become 2.
  expect(sent).toEqual(['B=1', 'A=10', 'B=1'])
  expect(tally.totals.value).toEqual({ unitNumber: 11, number: 11, goodsCount: 2 })
})

it('saves no second batch, and removes nothing, when the cloud refuses the delete', async () => {
  const refuse = () => Promise.reject(new RequestError('refused'))
  const { tally, sent } = opened({ deleteLines: refuse, deleteGoods: refuse })
  await expect(tally.setBatch('A', BATCH)).rejects.toThrow()
  await expect(tally.remove('A')).rejects.toThrow()
  // Nothing may be left waiting: a line sent now would put the goods in two batches.
  await tally.flush()
  expect([sent, tally.order.value, tally.goodsOf('A')?.batch]).toEqual([[], ['A'], undefined])
})

// The delete has gone through in both cases, so the line must be sent again. After a refusal it
// goes back to having no batch; without a reply the save may have arrived, so it stays in B7.
it.each([
  ['refused', 'A=3'],
  ['noReply', 'AB7=3'],
] as const)('after a move to a batch whose save is %s, sends %s', async (kind, line) => {
  const { tally, ports, sent } = opened()
  ports.save.mockRejectedValueOnce(new RequestError(kind))
  await expect(tally.setBatch('A', BATCH)).rejects.toThrow()
  await tally.flush()
  expect(sent).toEqual([line])
})

it('leaves a further batch alone, and adds to it what moves there', async () => {
  const { tally, ports, sent, set } = opened()
  const otherBatches = [{ batch: BATCH, unitList: goods('C', 4).unitList }]
  tally.learn([{ ...goods('C', 2), otherBatches }])
  await set('C', PIECE, 3)
  await tally.settled()
  // The first answer has 2 more pieces from another device, 5 instead of 3. The second shows what
  // is left once the old line is deleted.
  ports.read.mockResolvedValueOnce([{ ...goods('C', 5), otherBatches }])
  ports.read.mockResolvedValueOnce([{ ...goods('C', 4), batch: BATCH }])
  await tally.setBatch('C', BATCH)
  expect(sent).toEqual(['C=3', 'CB7=9'])
  // The move makes 5 + 4 = 9. C's first 6 were already within the 13, so the sum rises by 3.
  expect(tally.totals.value.number).toBe(16)
})

it.each([
  ['takes the id that its batch has there', 2, 'B7', 8],
  ['loses a batch that is not usable there', 1, '', ''],
] as const)('in another warehouse a line %s', async (_, status, batchSn, batchId) => {
  const { tally, ports } = opened()
  await tally.setBatch('A', BATCH)
  const there = { id: 8, goodsSn: 'A', batchSn: 'B7', number: 5, status }
  const object = { lstGoodsBatch: [there] }
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1, object })
  // Goes into both moves. In the second row the goods have lost their batch after the first one,
  // and the way back must still find B7.
  const chosen = new Map<string, typeof BATCH>()
  await moveBatches({ tally, loadAll: async () => {} }, 2, chosen)
  const [sent = []] = ports.save.mock.lastCall ?? []
  // The 3 is her count; the 5 listed with the batch must not take its place. A line without a
  // batch is sent with empty texts.
  expect(sent.flatMap(savedLines)).toMatchObject([{ number: 3, batchSn, batchId }])

  // A count that was moved by mistake comes back to where the batch lies.
  there.status = 2
  await moveBatches({ tally, loadAll: async () => {} }, 1, chosen)
  expect(tally.goodsOf('A')?.batch).toMatchObject({ batchSn: 'B7' })
})
