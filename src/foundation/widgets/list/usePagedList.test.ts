/*
 * Runs `usePagedList` against a fake back end whose replies wait until the test releases them, so
 * that overtaken, repeated and failed requests come in a chosen order. In most tests an action is
 * started first and its promise handed to `after`, which releases every waiting reply and returns
 * the listed letters as one string. Two tests bring a `load` of their own, for rows without keys
 * and for a list that is left and opened again.
 */
import { describe, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef, watch } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { reportFailure } from '@/foundation/platform'
import { type LeftList, usePagedList } from './usePagedList'

vi.mock('@/foundation/platform', () => ({
  messageOf: (error: Error) => error.message,
  reportFailure: vi.fn(),
}))

const PAGE_SIZE = 2
const settle = () => new Promise((resolve) => setTimeout(resolve))

/** A list over letters, whose back end answers when the test says so. */
async function letterList(letters = 'abcdef') {
  const server = { letters, isDown: false, waiting: new Array<() => void>() }
  const keyword = ref('')
  const list = effectScope().run(() =>
    usePagedList({
      query: () => keyword.value,
      async load(page, words) {
        // What follows runs only on release, so `isDown` and `letters` count as they stand then,
        // not when the page was asked for.
        await new Promise<void>((answer) => server.waiting.push(answer))
        if (server.isDown) throw new RequestError('noReply')
        const found = [...server.letters].filter((id) => id.includes(words)).map((id) => ({ id }))
        const rows = found.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE)
        return { rows, total: Math.ceil(found.length / PAGE_SIZE), records: found.length }
      },
      key: (row) => row.id,
    }),
  )!

  /** Answers all that is asked, the newest first, and tells what is then listed. */
  async function after(...actions: Promise<unknown>[]) {
    // A changed keyword asks through a watcher; without this tick the loop could find nothing
    // waiting.
    await nextTick()
    while (server.waiting.length > 0) {
      // Newest first makes an overtaken reply come last, when it could overwrite the newer one.
      server.waiting.pop()!()
      // Gives the list time to ask for a further batch before the loop looks again.
      await settle()
    }
    await Promise.all(actions)
    return list.rows.value.map((row) => row.id).join('')
  }

  await after()
  return { list, server, keyword, after }
}

describe('a paged list', () => {
  it('adds one page at a time, however often it is asked, up to the last', async () => {
    const { list, after } = await letterList('abcde')
    expect(await after(list.loadMore(), list.loadMore())).toBe('abcd')
    expect(await after(list.loadMore())).toBe('abcde')
    expect(list.hasMore.value).toBe(false)
  })

  it('drops a page that a new search has overtaken, and its sums', async () => {
    const { list, keyword, after } = await letterList()
    void list.loadMore()
    keyword.value = 'e'
    expect(await after()).toBe('e')
    // Page 2 of the old search is answered after `e`, but its attempt is no longer `latest`. Had
    // it been taken, this would be 6.
    expect(list.summary.value?.records).toBe(1)
  })

  it('asks once for a choice, also where it was the last one', async () => {
    const { list, server, keyword, after } = await letterList()
    for (const [choice, found] of [
      ['a', 'a'],
      ['a', 'a'],
      ['', 'ab'],
      ['b', 'b'],
    ] as const) {
      keyword.value = choice
      const chosen = list.refresh()
      await nextTick()
      // `refresh` has noted the query as asked, so the watcher adds no second request.
      expect(server.waiting.length).toBe(1)
      expect(await after(chosen)).toBe(found)
    }
    // A choice that is taken back before anybody has heard of it leaves nothing of its own.
    keyword.value = 'c'
    void list.refresh()
    // The query was `b` before, so a plain watch would see no change within this tick. Comparing
    // with `queryAsked`, which is still `c`, does.
    keyword.value = 'b'
    expect(await after()).toBe('b')
    // So does one that another choice leads to.
    const stop = watch(keyword, (words) => words === 'c' && (keyword.value = 'd'))
    keyword.value = 'c'
    expect(await after()).toBe('d')
    stop()
  })

  it('asks for a failed page again', async () => {
    const { list, server, after } = await letterList()
    server.isDown = true
    expect(await after(list.loadMore())).toBe('ab')
    expect(list.failure.value).toContain('网络')
    server.isDown = false
    expect(await after(list.loadMore())).toBe('abcd')
    expect(list.failure.value).toBeUndefined()
  })

  it('keeps its rows when a refresh fails, but not when a new search does', async () => {
    const { list, server, keyword, after } = await letterList()
    server.isDown = true
    expect(await after(list.refresh())).toBe('ab')
    expect(reportFailure).toHaveBeenCalledOnce()
    keyword.value = 'e'
    expect(await after()).toBe('')
    expect(list.failure.value).toContain('网络')
    expect(list.hasMore.value).toBe(false)
  })

  it('reloads the listed pages without starting anew', async () => {
    const { list, server, after } = await letterList()
    await after(list.loadMore())
    server.letters = 'xabcdef'
    expect(await after(list.reload())).toBe('xabc')
    expect(list.starts.value).toBe(1)
  })

  it('neither repeats nor skips a row when the pages shift', async () => {
    const { list, server, after } = await letterList()
    server.letters = 'xabcdef'
    // Page 2 is now `bc`: the known `b` is merged in its place, and only `c` is added.
    expect(await after(list.loadMore())).toBe('abc')
    server.letters = 'xcdef'
    list.remove('a', 'b')
    // Two rows removed at two a page set the start back by one, so pages 2 and 3 bring `de` and
    // `f`. Page 3 alone would skip `d` and `e`.
    expect(await after(list.loadMore())).toMatch(/c.*def$/)
  })

  it('merges no rows of one page, and tells those without a key apart by their place', async () => {
    const pages = [
      [{ name: 'a' }, { name: 'b' }, { id: 7, name: 'c' }, { id: 7, name: 'd' }],
      [{ id: 7, name: 'e' }, { name: 'f' }],
    ]
    const list = effectScope().run(() =>
      usePagedList<{ id?: number; name: string }>({
        load: async (page) => ({ rows: pages[page - 1] ?? [], total: 2 }),
        key: (row) => row.id,
      }),
    )!
    const names = () => list.rows.value.map((row) => row.name).join('')
    await settle()
    expect(names()).toBe('abcd')
    list.update(list.key(list.rows.value[1]!), { name: 'B' })
    await list.loadMore()
    // `c` and `d` share id 7 on one page, so `d` goes by its place and `e` replaces only `c`. The
    // changed `B` is a copy that has taken over its place.
    expect(names()).toBe('aBedf')
    expect(new Set(list.rows.value.map(list.key)).size).toBe(5)
  })

  it('begins where one with the same query was left, without what was only flung past', async () => {
    const left = shallowRef<LeftList<{ id: string }>>()
    const asked = new Array<string>()
    const open = (words: string) =>
      effectScope().run(() =>
        usePagedList({
          query: () => words,
          async load(page, query) {
            asked.push(`${query}${page}`)
            return { rows: [{ id: `${query}${page}a` }, { id: `${query}${page}b` }], total: 9 }
          },
          key: (row) => row.id,
          left,
        }),
      )!
    const list = open('x')
    await settle()
    for (let page = 2; page <= 5; page++) await list.loadMore()
    // Row index 3 in sight means four rows, so two of the five pages are kept.
    list.leave({ offset: 300, lastInSight: 3, heights: [] })

    asked.length = 0
    const again = open('x')
    expect(again.rows.value.map((row) => row.id)).toEqual(['x1a', 'x1b', 'x2a', 'x2b'])
    expect(again.place?.offset).toBe(300)
    await settle()
    expect(asked).toEqual(['x1', 'x2'])
    // The kept pages are loaded as a `reload`, which does not count as a new start.
    expect(again.starts.value).toBe(0)

    const other = open('y')
    expect(other.place).toBeUndefined()
    expect(other.rows.value).toEqual([])
  })

  it('tells whether loading all of it succeeded', async () => {
    const { list, server, after } = await letterList('abcdefghijklm')
    server.isDown = true
    // Both must run together: `loadAll` alone would wait forever for replies that only `after`
    // releases.
    const [failed] = await Promise.all([list.loadAll(), after()])
    server.isDown = false
    expect(failed).toBe(false)
    expect(await Promise.all([list.loadAll(), after()])).toEqual([true, 'abcdefghijklm'])
  })
})
