/*
 * Checks where `getHeldTags` finds a client's tags, from her own record to her row of the client
 * list, with `fetch` replaced by fixed replies.
 */
import { expect, it, vi } from 'vitest'
import { getHeldTags } from './heldTags'

const [regular, monthly] = [
  { id: 1, name: '老客户' },
  { id: 2, name: '月结' },
]

// The last two cases keep apart a known lack of tags, [], and tags that nobody tells, undefined.
it.each([
  ['her record', { clientTagRelationVOList: [{ tagId: 1, name: '老客户' }] }, {}, [regular]],
  ['the ids in her record', { clientTagIds: [2] }, {}, [monthly]],
  ['her row of the list', {}, { clientTagIds: [2] }, [monthly]],
  ['a row without any', {}, { clientTagIds: null }, []],
  ['nowhere', {}, {}, undefined],
])('her tags are known from %s', async (_, told, row, tags) => {
  // The address decides between the list of tags and the list of clients. Client 8 comes first
  // with another tag, so taking the wrong row would show.
  vi.stubGlobal('fetch', async (address: string) =>
    Response.json(
      address.includes('selectClientTagInfoList')
        ? { statusCode: 1, object: { rows: [regular, monthly], page: 1, total: 1 } }
        : {
            objListContainerVO: {
              rows: [
                { id: 8, clientTagIds: [1] },
                { id: 7, ...row },
              ],
            },
          },
    ),
  )
  expect(await getHeldTags({ id: 7, clientName: '甲', ...told })).toEqual(tags)
})
