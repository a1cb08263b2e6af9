/*
 * Checks that `PagedList`, mounted over a list that already has its first page, asks for the rest
 * without any scrolling.
 */
import { expect, test } from 'vitest'
import { type Component, createApp, effectScope, h } from 'vue'
import PagedList from './PagedList.vue'
import { usePagedList } from './usePagedList'

// `h` cannot take a generic component with its types.
const AnyList = PagedList as unknown as Component

test('a list that was loaded before it is shown goes on past a short first page', async () => {
  const host = document.createElement('div')
  const load = async (page: number) => ({ rows: [{ id: page }], total: 3 })
  const app = createApp(() => h(AnyList, { list }, { default: () => h('b') }))
  const list = effectScope().run(() =>
    app.runWithContext(() => usePagedList({ load, key: ({ id }) => id })),
  )!
  // Mounting waits for page 1, so its arrival cannot be what makes the component load the other
  // two.
  await expect.poll(() => list.rows.value.length).toBe(1)
  app.mount(host)
  await expect.poll(() => list.rows.value.length).toBe(3)
  app.unmount()
})
