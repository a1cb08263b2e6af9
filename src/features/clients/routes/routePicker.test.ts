/*
 * Tests which routes the picker offers with stopped ones hidden or shown, and what it asks the
 * back end for.
 */
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { diraServices } from '@/foundation/core/http'
import { useRoutePicker } from './routePickerCtrl'

it.each([
  [true, ['城西线', '老线']],
  [false, ['城西线', '停用线', '老线']],
])('with stopped routes hidden: %s, it offers %j', async (hideStopRoute, names) => {
  // The last route has no status and is offered either way: only a status of 0 counts as stopped.
  const rows = [
    { id: 1, name: '城西线', status: 1 },
    { id: 2, name: '停用线', status: 0 },
    { id: 3, name: '老线' },
  ]
  const post = vi.spyOn(diraServices, 'post').mockResolvedValue({ rows, page: 1, total: 1 })
  // Gives the composable an effect scope, as no component is mounted.
  const picker = effectScope().run(() =>
    useRoutePicker({ selectList: [], hideConfig: { hideStopRoute }, onChanged: () => {} }),
  )
  await expect.poll(() => picker?.list.rows.value.map(({ name }) => name)).toEqual(names)
  expect(post.mock.lastCall?.[1]).toEqual({ page: 1, pageSize: 20, name: '' })
})
