import { expect, test } from 'vitest'
import { type Component, createApp, h, nextTick, shallowRef } from 'vue'
import VirtualList from './VirtualList.vue'

// `h` cannot take a generic component with its types.
const AnyList = VirtualList as unknown as Component

test('a row keeps its elements while it is listed, and another takes them over from it', async () => {
  const rows = shallowRef(['a', 'b', 'c'])
  const host = document.createElement('div')
  const list = { rowKey: (row: string) => row, rowHeight: 50, recycle: true }
  const draw = { default: ({ row }: { row: string }) => h('b', row) }
  const app = createApp(() => h(AnyList, { ...list, rows: rows.value }, draw))
  app.mount(host)
  const drawn = async () => {
    await nextTick()
    const elements = host.querySelectorAll('[role=listitem]')
    return new Map(Array.from(elements, (element) => [element.textContent, element]))
  }
  const before = await drawn()
  expect([...before.keys()]).toEqual(['a', 'b', 'c'])

  rows.value = ['b', 'c']
  const shorter = await drawn()
  expect([...shorter]).toEqual([...before].slice(1))

  rows.value = ['c', 'd']
  const other = await drawn()
  expect(other.get('c')).toBe(before.get('c'))
  expect(other.get('d')).toBe(before.get('b'))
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
