/*
 * Mounts the list with plain render functions and checks two things: which elements survive a
 * change of rows, and how long the list makes itself before its rows are measured. Reuse is
 * counted by the identity of the elements, so equal text alone does not pass.
 */
import { expect, test } from 'vitest'
import { type Component, createApp, h, nextTick, shallowRef } from 'vue'
import VirtualList from './VirtualList.vue'

// `h` cannot take a generic component with its types.
const AnyList = VirtualList as unknown as Component

test('rows of another search take over the elements of the last, unless a row has moved', async () => {
  const rows = shallowRef(['a', 'b', 'c'])
  const host = document.createElement('div')
  const list = { rowKey: (row: string) => row, rowHeight: 50, recycle: true }
  const draw = { default: ({ row }: { row: string }) => h('b', row) }
  const app = createApp(() => h(AnyList, { ...list, rows: rows.value }, draw))
  app.mount(host)
  let before: Element[] = []
  /** Shows these rows, and tells how many of their elements were there before. */
  async function reusedBy(next: string[]) {
    rows.value = next
    await nextTick()
    const drawn = [...host.querySelectorAll('[role=listitem]')]
    expect(drawn.map((row) => row.textContent)).toEqual(next)
    const reused = drawn.filter((row) => before.includes(row))
    before = drawn
    return reused.length
  }

  // Nothing was drawn before, so this call only fills the record that the next one compares with.
  await reusedBy(['a', 'b', 'c'])
  expect(await reusedBy(['a', 'b', 'c', 'd'])).toBe(3)
  expect(await reusedBy(['e', 'b', 'f'])).toBe(3)
  // Here b goes from index 1 to 0, so the generation rises and no element is kept. Above, b stayed
  // at 1.
  expect(await reusedBy(['b', 'f'])).toBe(0)
  app.unmount()
})

test('a list is as long as its rows are likely to be, each by itself', () => {
  const host = document.createElement('div')
  const estimatedHeight = (row: string) => 40 * row.length
  const list = { rows: ['a', 'bbb'], rowKey: (row: string) => row, estimatedHeight }
  const app = createApp(() => h(AnyList, list, { default: () => h('b') }))
  app.mount(host)
  // The estimates add up: 40 for one letter and 120 for three.
  expect(host.querySelector<HTMLElement>('[role=list]')?.style.height).toBe('160px')
  app.unmount()
})
