/*
 * Stores the company's assistant profile, the tags that users add, and the selling point of goods.
 * Both kinds of assistant data are guarded against blind overwriting: a profile save has to name
 * the id of the stored row, and a change to a tag is checked against a version that grows with
 * each change.
 */
import { parseJson } from '@/foundation/core/text/texts'
import { isRecord } from '@/foundation/core/keyValueStore'
import { type Area, type Call, endpoint } from '../frame/area'
import { checkLockVersion, ok, refuse } from '../frame/replies'

const MAX_NAME_LENGTH = 20

interface Tag {
  id?: number
  name: string
  optimisticLockVersion?: number
  tagGroupSaveDTO: { type: number }
}

/**
 * Without an id the tag is new; with one it is renamed. The type counts for a new tag alone, so a
 * rename does not move it to another group.
 */
function saveTag({ db, input }: Call) {
  const tag = input.jsonWith<Tag>(
    {
      id: 'number',
      name: 'text',
      optimisticLockVersion: 'number',
      tagGroupSaveDTO: { type: 'number' },
    },
    'name',
    'tagGroupSaveDTO',
  )
  const name = tag.name.trim() || refuse('请输入标签名称')
  if (name.length > MAX_NAME_LENGTH) refuse(`标签名称最多${MAX_NAME_LENGTH}个字`)
  if (!tag.id) {
    const id = db.insert('aiTags', {
      name,
      type: tag.tagGroupSaveDTO.type ?? refuse('标签组不存在'),
    })
    return ok({ id, optimisticLockVersion: 0 })
  }
  const stored =
    db.value<number>('SELECT optimisticLockVersion FROM aiTags WHERE id = ?', tag.id) ??
    refuse('标签不存在')
  // With version 3 stored and 3 sent, the row goes to 4; a second save that still sends 3 no
  // longer matches.
  checkLockVersion(stored, tag.optimisticLockVersion)
  db.update('aiTags', tag.id, { name, optimisticLockVersion: stored + 1 })
  return ok({ id: tag.id, optimisticLockVersion: stored + 1 })
}

function listTags({ db, input }: Call) {
  type Row = { id: number; name: string; type: number; optimisticLockVersion: number }
  const tags = db.all<Row>('SELECT * FROM aiTags ORDER BY id')
  // A requested type without tags still gets an entry, with an empty tagList, and the order of
  // typeList is kept.
  return input
    .list('typeList')
    .map(Number)
    .map((type) => ({
      type,
      tagList: tags.filter((tag) => tag.type === type).map(({ type: _, ...tag }) => tag),
    }))
}

/** The company has one profile. Whoever has not read it cannot replace it. */
function saveProfile({ db, input }: Call) {
  const config = input.text('config')
  if (!isRecord(parseJson(config))) refuse('资料内容无法识别')
  const stored = db.value<number>('SELECT id FROM agentConfig')
  // Once a row exists, a save that sends no id, or another one, ends here.
  if (stored && input.number('id') !== stored) refuse('AI资料已由其他账号保存，请重新打开')
  if (stored) db.update('agentConfig', stored, { config })
  return ok({ id: stored ?? db.insert('agentConfig', { config }) })
}

export const profileArea: Area = {
  schema: `
    -- One row.
    CREATE TABLE agentConfig (id INTEGER PRIMARY KEY AUTOINCREMENT, config TEXT NOT NULL);
    CREATE TABLE aiTags (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      type INTEGER NOT NULL,
      name TEXT NOT NULL,
      optimisticLockVersion INTEGER NOT NULL DEFAULT 0
    );
    -- The ids below belong to the tags that the maker publishes.
    INSERT INTO sqlite_sequence (name, seq) VALUES ('aiTags', 10000);`,
  endpoints: [
    endpoint('/ai/getAgentConfig.ac', ({ db }) => ok(db.get('SELECT * FROM agentConfig') ?? null)),
    endpoint('/ai/saveOrUpdateAgentConfig.ac', saveProfile),
    endpoint('/tagGroup/getAllTagGroupList.ac', listTags),
    endpoint('/tag/saveTag.ac', saveTag),
    endpoint('/admin/inner/goods/updateGoodsExtra.ac', 'goodsManEdit', ({ db, input }) => {
      // The selling point belongs to the goods item, reached through one of its SKUs. For an
      // unknown number the subquery yields NULL, which equals no id, so no row changes.
      const sql =
        'UPDATE spus SET sellPoint = ? WHERE id = (SELECT spuId FROM skus WHERE goodsSn = ?)'
      return db.run(sql, input.text('sellPoint'), input.text('goodsSn'))
        ? ok()
        : refuse('商品不存在')
    }),
  ],
}
