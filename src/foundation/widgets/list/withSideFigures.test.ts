/*
 * Holds the figures' requests open and answers them by hand, to see what each page shows
 * meanwhile.
 */
import { expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { withSideFigures } from './withSideFigures'

vi.mock('@/foundation/platform', () => ({ reportFailure: vi.fn() }))

it('gives a page before its figures, and keeps the former ones only for the same query', async () => {
  const answers: ((sum: number) => void)[] = []
  const load = withSideFigures(
    async (page: number, query: string) => ({ rows: [`${query}${page}`] }),
    () => new Promise<number>((answer) => answers.push(answer)),
  )
  const first = await load(1, 'a')
  // A computed value proves that the getter is reactive: it turns to 5 without another load.
  const shown = computed(() => first.figures)
  expect([first.rows, shown.value]).toEqual([['a1'], undefined])
  answers[0]?.(5)
  await vi.waitFor(() => expect(shown.value).toBe(5))

  expect((await load(2, 'a')).figures).toBe(5)
  // Page 1 asks again, and this request stays unanswered, so the former 5 still stands.
  expect((await load(1, 'a')).figures).toBe(5)
  expect((await load(1, 'b')).figures).toBeUndefined()
})
