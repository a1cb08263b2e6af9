import { expect, test } from 'vitest'
import { type Component, createApp, h, nextTick, shallowRef } from 'vue'
import VirtualList from './VirtualList.vue'

// `h` cannot take a generic component with its types.
const AnyList = VirtualList as unknown as Component

test('a further page leaves the rows alone, and those of another search take over their elements', async () => {
  const rows = shallowRef(['a', 'b', 'c'])
  const host = document.createElement('div')
  const list = { rowKey: (row: string) => row, rowHeight: 50, recycle: true }
  const draw = { default: ({ row }: { row: string }) => h('b', row) }
  const app = createApp(() => h(AnyList, { ...list, rows: rows.value }, draw))
  app.mount(host)
  await nextTick()
  const drawn = () => [...host.querySelectorAll('[role=listitem]')]
  const before = drawn()
  expect(before.map((row) => row.textContent)).toEqual(['a', 'b', 'c'])

  rows.value = ['a', 'b', 'c', 'd']
  await nextTick()
  expect(drawn().filter((row) => before.includes(row))).toHaveLength(3)

  rows.value = ['b', 'c']
  await nextTick()
  expect(drawn().map((row) => row.textContent)).toEqual(['b', 'c'])
  expect(drawn().every((row) => before.includes(row))).toBe(true)
  app.unmount()
})

test('a list is as long as its rows are likely to be, each by itself', () => {
  const host = document.createElement('div')
  const estimatedHeight = (row: string) => 40 * row.length
  const list = { rows: ['a', 'bbb'], rowKey: (row: string) => row, estimatedHeight }
  const app = createApp(() => h(AnyList, list, { default: () => h('b') }))
  app.mount(host)
  expect(host.querySelector<HTMLElement>('[role=list]')?.style.height).toBe('160px')
  app.unmount()
})
