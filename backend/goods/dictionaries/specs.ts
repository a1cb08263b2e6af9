/*
 * Keeps the specs of goods on three levels, spec, group and value, and answers the requests that
 * list, name, save, import, sort and delete them. Three NameTable records tell the shared name
 * helpers which table an entry lives in, how long its name may be and which query shows that it is
 * in use. A handler reads a naming and, where needed, further columns from the input and passes
 * them to `storeEntry`; a broken rule ends the work through `refuse`. SKUs point at specs and
 * values through `skuSpecValues`, which is what the usage checks look at.
 */
import type { Spec, SpecGroup, SpecValue } from '@/domain/goods/types'
import type { SpecDetail, SpecTemplate } from '@/domain/goods/types/specs'
import { endpoint, type Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import type { Input } from '../../frame/input'
import { ok, paging, Refusal, refuse, rowsPage, sliceOf } from '../../frame/replies'
import { hasBusinessData, hasStock } from '../../books/stock'
import { deleteEntry, findEntry, isNameFree, storeEntry, type NameTable } from '../../frame/names'
import { needed, type Shape } from '../../frame/shapes'

/**
 * Both limits are also written out as figures in the refusal texts below, so change number and
 * text together.
 */
const MAX_SPECS = 30
const MAX_DEFAULT_SPECS = 3

const SPECS: NameTable = {
  table: 'specs',
  noun: '规格',
  maxLength: 16,
  usedBy: 'SELECT 1 FROM skuSpecValues WHERE propertyId = :id LIMIT 1',
}

/**
 * SKUs refer to values and not to groups, so a group is in use when a SKU carries one of its
 * values. The join through `specValues` finds that out.
 */
const GROUPS: NameTable = {
  table: 'specGroups',
  noun: '规格分组',
  maxLength: 16,
  within: 'propertyId',
  usedBy: `SELECT 1 FROM skuSpecValues JOIN specValues ON id = propertyValueId
    WHERE groupId = :id LIMIT 1`,
}

/**
 * The parent of a value is its spec, not its group. The group travels as an ordinary column, which
 * is why a value can change groups without changing its parent.
 */
const VALUES: NameTable = {
  table: 'specValues',
  noun: '规格值',
  maxLength: 30,
  within: 'propertyId',
  usedBy: 'SELECT 1 FROM skuSpecValues WHERE propertyValueId = :id LIMIT 1',
}

/**
 * A naming without an id stands for a new entry. The parent is read from `propertyId` for groups
 * and values alike.
 */
const sentNaming = (input: Input) => ({
  id: input.number('id'),
  name: input.text('name'),
  parentId: input.number('propertyId'),
})

/**
 * `createSpec` caps the table at MAX_SPECS, so reading it whole for counting and paging stays
 * cheap.
 */
const readSpecs = (db: Database) => db.all<Spec>('SELECT * FROM specs ORDER BY id')

/**
 * Groups and values come back as two flat lists. `showOrder` counts within a group, so values of
 * different groups are interleaved here and must be sorted out by `groupId`; the id settles ties.
 */
function readDetail(db: Database, id: number): SpecDetail {
  return {
    propertyValueGroupVOList: db.all('SELECT * FROM specGroups WHERE propertyId = ?', id),
    propertyValueVOList: db.all(
      'SELECT * FROM specValues WHERE propertyId = ? ORDER BY showOrder, id',
      id,
    ),
  }
}

function createSpec(db: Database, name: string): Spec {
  // Tested before the insert: with 29 specs the next one is stored, with 30 it is refused. An
  // import passes through here too.
  if (readSpecs(db).length >= MAX_SPECS) refuse('系统的规格上限为30个')
  return storeEntry<Spec>(db, SPECS, { name })
}

function updateSpec(db: Database, input: Input): void {
  // The old name has to be read before the store, or the comparison further down would find no
  // difference.
  const { id, name } = findEntry<Spec>(db, SPECS, input.requiredNumber('id'))
  const defaultType = Number(input.flag('defaultType'))
  const saved = storeEntry<Spec>(db, SPECS, sentNaming(input), { defaultType })
  // Counted after the store, so the spec just saved is included. With three defaults, turning on a
  // fourth gives 4 and is refused, while saving one of the three again still gives 3.
  const defaults = readSpecs(db).filter((spec) => spec.defaultType === 1)
  if (defaults.length > MAX_DEFAULT_SPECS) refuse('最多只能设置3个默认规格')
  // Only a new name goes on to raise the lock version of the SKUs that carry the spec. A change of
  // `defaultType` alone leaves open goods editors valid.
  if (saved.name === name) return
  db.run(
    `UPDATE skus SET optimisticLockVersion = optimisticLockVersion + 1
     WHERE id IN (SELECT goodsId FROM skuSpecValues WHERE propertyId = ?)`,
    id,
  )
}

/**
 * The order follows the ids: the spec first, then each group under it, then the values, which need
 * both ids. Numbering restarts at 1 in each group, so in the shoe size template 34 and 39 both get
 * `showOrder` 1.
 */
function importSpec(db: Database, { name, groups }: SpecTemplate): void {
  const propertyId = createSpec(db, name).id
  for (const group of groups) {
    const groupId = storeEntry<SpecGroup>(db, GROUPS, { name: group.name, parentId: propertyId }).id
    group.values.forEach((value, index) => {
      storeEntry(
        db,
        VALUES,
        { name: value, parentId: propertyId },
        { groupId, showOrder: index + 1 },
      )
    })
  }
}

function saveGroup({ db, input }: Call) {
  // The entry found is not used. The lookup is there so that no group is stored under a spec that
  // does not exist.
  findEntry(db, SPECS, input.requiredNumber('propertyId'))
  return ok(storeEntry<SpecGroup>(db, GROUPS, sentNaming(input)), '保存成功')
}

function saveValue({ db, input }: Call) {
  const group = findEntry<SpecGroup>(db, GROUPS, input.requiredNumber('groupId'))
  // The spec is taken from the stored group and replaces the `propertyId` that was sent, so a
  // value cannot end up with a group of one spec and the id of another.
  const naming = { ...sentNaming(input), parentId: group.propertyId }
  const before = naming.id ? findEntry<Required<SpecValue>>(db, VALUES, naming.id) : undefined
  // A field left out of the request keeps its stored value on an update. A new value starts as 0,
  // no default, and 1, enabled.
  const defaultType = input.number('defaultType') ?? before?.defaultType ?? 0
  const status = input.number('status') ?? before?.status ?? 1
  // Tests the merged values, so disabling a stored default is refused even if the request does not
  // mention `defaultType`.
  if (defaultType && !status) refuse('默认规格值不可以停用')
  // A value may move to another group of its own spec, but not to another spec.
  if (before && before.propertyId !== group.propertyId) refuse('规格分组不属于该规格')
  const last = db.value<number>('SELECT max(showOrder) FROM specValues WHERE groupId = ?', group.id)
  // A value that stays in its group keeps its place. A new or moved one goes to the end: after a
  // highest order of 4 it gets 5, and in an empty group, where the maximum is null, it gets 1.
  const showOrder = before?.groupId === group.id ? before.showOrder : (last ?? 0) + 1
  const columns = { groupId: group.id, defaultType, status, showOrder }
  return ok(
    storeEntry<SpecValue>(db, VALUES, naming, columns),
    before ? '保存成功' : '新增规格值成功',
  )
}

type SentValue = Pick<SpecValue, 'propertyId' | 'name' | 'defaultType' | 'status'>

/**
 * Only the name is marked as needed; `addValues` puts in 0 and 1 when `defaultType` or `status` is
 * absent.
 */
const NEW_VALUE: Shape<SentValue> = {
  propertyId: 'number',
  defaultType: 'number',
  status: 'number',
  name: needed('text'),
}

/** They come without a group, and a value without one would be listed nowhere. */
function addValues({ db, input }: Call): SpecValue[] {
  return input.jsonList<SentValue>(NEW_VALUE).map(({ propertyId, name, defaultType, status }) => {
    const spec = findEntry<Spec>(db, SPECS, propertyId)
    const sql = 'SELECT id FROM specGroups WHERE propertyId = ? ORDER BY id LIMIT 1'
    // Takes the group with the lowest id and creates one only if the spec has none. Further values
    // of the same request then find the group that the first one created.
    const groupId =
      db.value<number>(sql, spec.id) ??
      storeEntry<SpecGroup>(db, GROUPS, { name: '默认分组', parentId: spec.id }).id
    // Asked again for each value, because the one before it has just raised the maximum. Three
    // values added after order 4 get 5, 6 and 7.
    const last = db.value<number>(
      'SELECT max(showOrder) FROM specValues WHERE groupId = ?',
      groupId,
    )
    const kind = { defaultType: defaultType ?? 0, status: status ?? 1 }
    const columns = { groupId, ...kind, showOrder: (last ?? 0) + 1 }
    return storeEntry<SpecValue>(db, VALUES, { name, parentId: spec.id }, columns)
  })
}

/** These actions give the reason for a refusal in `object`. */
const refusingInObject = (work: (call: Call) => object) => (call: Call) => {
  // The outer message becomes a general one and the precise reason moves to `object`. Errors other
  // than a Refusal pass through unchanged.
  try {
    return work(call)
  } catch (error) {
    if (error instanceof Refusal) refuse('操作失败', { object: error.message })
    throw error
  }
}

/** A SKU that documents or stock refer to cannot leave its goods item. */
function checkUnused({ db, input }: Call, column: string, idsField: string) {
  // `column` becomes part of the SQL text, so it must be a literal from the code, as in both uses
  // below. The ids are bound as one JSON array that `json_each` turns into rows. DISTINCT is
  // needed because a SKU can match through several of its spec values.
  const affected = db.all<{ id: number; name: string }>(
    `SELECT DISTINCT id, name FROM goods JOIN skuSpecValues ON goodsId = id
     WHERE spuId = ? AND ${column} IN (SELECT value FROM json_each(?))`,
    input.requiredNumber('spuId'),
    JSON.stringify(input.list(idsField).map(Number)),
  )
  // Business data is looked for before stock, so a SKU that has both is reported for its
  // documents. Only the first SKU found is named.
  const used = affected.find((sku) => hasBusinessData(db, sku.id))
  if (used) refuse(`${used.name} 已有业务数据，不能移除`)
  const stocked = affected.find((sku) => hasStock(db, sku.id))
  return stocked ? refuse(`${stocked.name} 还有库存，不能移除`) : ok()
}

/**
 * Ties a path to the right `goodsManEdit`. The name and usage checks go through it as well,
 * although they write nothing.
 */
const change = (path: string, handle: (call: Call) => object) =>
  endpoint(path, 'goodsManEdit', handle)

const deletion = (path: string, kind: NameTable, idsField: string) =>
  change(path, ({ db, input }) => {
    // Entries are deleted one by one through `deleteEntry`, which gets the `usedBy` query with its
    // NameTable. Groups and values send their ids in a field called `id`, which is read as a list
    // too.
    for (const id of input.list(idsField)) deleteEntry(db, kind, Number(id))
    return ok(undefined, '删除成功')
  })

const nameCheck = (path: string, kind: NameTable) =>
  change(path, ({ db, input }) => ok(isNameFree(db, kind, sentNaming(input))))

const SPEC_TEMPLATE_SHAPE: Shape<SpecTemplate> = {
  name: 'text',
  groups: [{ name: needed('text'), values: needed(['text']) }],
}

const SPEC_DETAIL_SHAPE: Shape<Pick<SpecDetail, 'propertyValueVOList'>> = {
  propertyValueVOList: [
    {
      id: 'number',
      propertyId: 'number',
      groupId: 'number',
      name: 'text',
      showOrder: 'number',
      defaultType: 'number',
      status: 'number',
    },
  ],
}

export const specEndpoints = [
  endpoint('/admin/inner/goods/property/getPropertyList.ac', ({ db, input }) => {
    const specs = readSpecs(db)
    const asked = paging(input.number('page'), input.number('pageSize'))
    return ok(rowsPage(sliceOf(specs, asked), specs.length, asked))
  }),
  endpoint('/admin/inner/goods/property/getPropertyDetailById.ac', ({ db, input }) =>
    ok(readDetail(db, input.requiredNumber('id'))),
  ),
  endpoint('/admin/inner/goods/property/getPropertyListAndValue.ac', ({ db }) => {
    // Only enabled values are offered here, whereas `readDetail` also returns those with another
    // status.
    const sql =
      'SELECT id, name, propertyId FROM specValues WHERE status = 1 ORDER BY showOrder, id'
    return ok({
      propertyDTOList: readSpecs(db).map(({ id, name }) => ({ id, name })),
      propertyValueDTOList: db.all<Pick<SpecValue, 'id' | 'name' | 'propertyId'>>(sql),
    })
  }),
  nameCheck('/admin/inner/goods/property/propertyNameIsUnique.ac', SPECS),
  change('/admin/inner/goods/property/propertysSave.ac', ({ db, input }) =>
    ok(createSpec(db, input.text('name')), '新增规格成功'),
  ),
  change(
    '/admin/inner/goods/property/propertyUpdate.ac',
    refusingInObject(({ db, input }) => ok(updateSpec(db, input), '修改成功')),
  ),
  change(
    '/admin/inner/goods/property/importProperty.ac',
    refusingInObject(({ db, input }) =>
      ok(importSpec(db, input.jsonWith<SpecTemplate>(SPEC_TEMPLATE_SHAPE, 'name', 'groups'))),
    ),
  ),
  deletion('/admin/inner/goods/property/propertyBatchDelete.ac', SPECS, 'ids'),
  change('/admin/inner/goods/property/propertyBatchCheck.ac', (call) =>
    checkUnused(call, 'propertyId', 'ids'),
  ),

  nameCheck('/admin/inner/goods/property-value-group/propertyValueGroupNameIsUnique.ac', GROUPS),
  change('/admin/inner/goods/property-value-group/propertyValueGroupSave.ac', saveGroup),
  change(
    '/admin/inner/goods/property-value-group/propertyValueGroupUpdate.ac',
    refusingInObject(saveGroup),
  ),
  deletion('/admin/inner/goods/property-value-group/propertyValueGroupDelete.ac', GROUPS, 'id'),

  nameCheck('/admin/inner/goods/property-value/propertyValueNameIsUnique.ac', VALUES),
  change('/admin/inner/goods/property-value/batchPropertyValueNameIsUnique.ac', ({ db, input }) => {
    const values = input.jsonList<SentValue>(NEW_VALUE)
    return ok(
      values.every(({ name, propertyId }) =>
        isNameFree(db, VALUES, { name, parentId: propertyId }),
      ),
    )
  }),
  change('/admin/inner/goods/property-value/batchPropertyValueSave.ac', (call) =>
    ok(addValues(call), '新增规格值成功'),
  ),
  change('/admin/inner/goods/property-value/propertyValueSave.ac', saveValue),
  change('/admin/inner/goods/property-value/propertyValueUpdate.ac', saveValue),
  deletion('/admin/inner/goods/property-value/propertyValueDelete.ac', VALUES, 'id'),
  change('/admin/inner/goods/property-value/propertyValueMove.ac', ({ db, input }) => {
    // The condition on `groupId` means that an id from another group changes nothing and raises no
    // error. The orders are stored just as they were sent.
    const sql = 'UPDATE specValues SET showOrder = ? WHERE id = ? AND groupId = ?'
    const { propertyValueVOList } = input.jsonWith<Pick<SpecDetail, 'propertyValueVOList'>>(
      SPEC_DETAIL_SHAPE,
      'propertyValueVOList',
    )
    for (const { id, showOrder } of propertyValueVOList) {
      db.run(sql, showOrder, id, input.requiredNumber('groupId'))
    }
    return ok()
  }),
  change('/admin/inner/goods/property-value/propertyValueCheckIds.ac', (call) =>
    checkUnused(call, 'propertyValueId', 'idList'),
  ),
]
