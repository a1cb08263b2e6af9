/*
 * Serves the tags of clients: listing, naming, deleting, and setting those that one client holds.
 * Two list endpoints share `tagPage`, and saving and updating share `saveTag`, where the id tells
 * a stored tag from a new one. `setClientTags` is also what other code calls to give a client her
 * tags.
 */
import type { CountedTag, TagRelation } from '@/features/clients/types'
import { readClient } from '../books/clients'
import { isNameFree, storeEntry, type NameTable } from '../frame/names'
import { endpoint, type Call } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, paging, refuse, rowsPage, sliceOf } from '../frame/replies'

const MAX_TAGS_OF_A_CLIENT = 20

const TAGS: NameTable = { table: 'clientTags', noun: '标签', maxLength: 20, usedBy: 'SELECT 0' }

/** The tags replace all that she holds. Those deleted meanwhile are left out. */
export function setClientTags(db: Database, clientId: number, tags: Pick<TagRelation, 'tagId'>[]) {
  // Checked before the delete, so a refusal leaves her tags as they were. Repeated ids count too:
  // 21 copies of one tag are refused.
  if (tags.length > MAX_TAGS_OF_A_CLIENT) refuse(`单个客户最多支持${MAX_TAGS_OF_A_CLIENT}个标签`)
  db.run('DELETE FROM clientTagRelations WHERE clientId = ?', clientId)
  // Selecting the id from `clientTags` makes a deleted tag yield no row, so nothing is inserted
  // for it.
  const sql = 'INSERT OR IGNORE INTO clientTagRelations SELECT ?, id FROM clientTags WHERE id = ?'
  for (const { tagId } of tags) db.run(sql, clientId, tagId)
}

/** Without a page size, all tags are one page. */
function tagPage({ db, input }: Call) {
  // Both sides are lowered, so a search for `vip` finds `VIP`.
  const tags = db.all<CountedTag>(
    `SELECT *, (SELECT count(*) FROM clientTagRelations WHERE tagId = id) AS clientCount
     FROM clientTags WHERE instr(lower(name), lower(?)) ORDER BY id DESC`,
    input.text('name'),
  )
  const asked = paging(input.number('page'), input.number('pageSize') ?? tags.length)
  const isCounted = input.flag('selectClientCount')
  // The count is always computed but sent only when asked for.
  const rows = sliceOf(tags, asked).map((tag) => (isCounted ? tag : { id: tag.id, name: tag.name }))
  return ok({ ...rowsPage(rows, tags.length, asked), records: tags.length })
}

/**
 * The id goes along so that a tag can be told apart from others of the same name when it keeps its
 * own.
 */
const naming = ({ input }: Call) => ({ id: input.number('id'), name: input.text('name') })

function saveTag(call: Call) {
  storeEntry(call.db, TAGS, naming(call))
  return ok()
}

export const tagEndpoints = [
  endpoint('/admin/inner/client/selectClientTagInfoList.ac', tagPage),
  endpoint('/admin/inner/client/tag/getClientTagInfoList.ac', 'clientTagView', tagPage),
  endpoint('/admin/inner/client/tag/clientTagNameIsUnique.ac', (call) =>
    ok(isNameFree(call.db, TAGS, naming(call))),
  ),
  endpoint('/admin/inner/client/tag/clientTagSave.ac', 'clientTagEdit', saveTag),
  endpoint('/admin/inner/client/tag/clientTagUpdate.ac', 'clientTagEdit', saveTag),
  endpoint('/admin/inner/client/tag/clientTagDelete.ac', 'clientTagEdit', ({ db, input }) => {
    db.run('DELETE FROM clientTags WHERE id = ?', input.requiredNumber('id'))
    return ok()
  }),
  endpoint('/admin/inner/client/tag/updateClientTagRelation.ac', 'clientEdit', ({ db, input }) => {
    const sent = input.jsonWith<{ clientId: number; clientTagRelationVOList: TagRelation[] }>(
      { clientId: 'number', clientTagRelationVOList: [{ tagId: 'number', name: 'text' }] },
      'clientTagRelationVOList',
    )
    // An empty list takes all tags off her.
    setClientTags(db, readClient(db, sent.clientId).id, sent.clientTagRelationVOList)
    return ok()
  }),
]
