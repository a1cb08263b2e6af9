/*
 * Serves brands, units and categories, three kinds of named entries that share the same helpers
 * for finding, naming, storing and deleting. A NameTable describes each kind, and the endpoints
 * mostly just pass the request's id and name along with it. Categories need more: they form a
 * tree, in which each row stores its own level, so moving one has to correct the whole branch.
 * Saving and deleting ask for a right, while lists and name checks do not.
 */
import type { Right } from '@/foundation/core/constants/rights'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import type { Brand, Category } from '@/domain/goods/types'
import type { Unit } from '@/domain/goods/types/units'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import type { Input } from '../../frame/input'
import { ok, optionListPage, paging, refuse, sliceOf } from '../../frame/replies'
import { deleteEntry, findEntry, isNameFree, storeEntry, type NameTable } from '../../frame/names'

/**
 * The usedBy query yields a row while something still refers to the entry, which then cannot be
 * deleted.
 */
const BRANDS: NameTable = {
  table: 'brands',
  noun: '品牌',
  maxLength: 30,
  usedBy: 'SELECT 1 FROM spus WHERE blandId = :id LIMIT 1',
}

const UNITS: NameTable = {
  table: 'units',
  noun: '单位',
  maxLength: 30,
  usedBy: 'SELECT 1 FROM goodsUnits WHERE unitId = :id LIMIT 1',
}

/**
 * A name has to be free only among categories with the same pid. A category counts as used by
 * goods and also by its children, so a branch is deleted from the bottom up.
 */
const CATEGORIES: NameTable = {
  table: 'categories',
  noun: '分类',
  maxLength: 30,
  within: 'pid',
  usedBy: `SELECT 1 FROM spuCategories WHERE categoryId = :id
    UNION SELECT 1 FROM categories WHERE pid = :id`,
}

const sentNaming = (input: Input) => ({ id: input.number('id'), name: input.text('name') })

function readBrands(db: Database, searchKey = '') {
  // instr takes the search text literally, so % and _ are no wildcards as they would be with LIKE.
  const sql = 'SELECT * FROM brands WHERE instr(name, ?) ORDER BY showOrder, id DESC'
  return db.all<Brand>(sql, searchKey)
}

const readCategories = (db: Database) =>
  db.all<Category>('SELECT * FROM categories ORDER BY showOrder, id')

function saveCategory(db: Database, input: Input): void {
  // A missing pid means the top level, which is 0 and has no row of its own.
  const naming = { ...sentNaming(input), parentId: input.number('pid') ?? 0 }
  // The ids of the category and all below it, parted by commas. With a branch of 5,8,9, category 5
  // cannot move under 8, as that would cut the branch off in a ring.
  const branch = getCategoryChildIds(readCategories(db), naming.id)
  if (branch.split(',').includes(String(naming.parentId)))
    refuse('不能把分类移到它自己或其子分类下')
  const parent = naming.parentId
    ? findEntry<Required<Category>>(db, CATEGORIES, naming.parentId)
    : undefined
  const level = parent ? parent.level + 1 : 0
  if (naming.id) {
    // Must be read before storeEntry writes the new level. Moving from level 0 to below a level 0
    // parent gives a shift of 1, and a child at 1 goes to 2.
    const shift = level - findEntry<Required<Category>>(db, CATEGORIES, naming.id).level
    const sql =
      'UPDATE categories SET level = level + ? WHERE id IN (SELECT value FROM json_each(?))'
    // In brackets the comma list becomes a JSON array, which json_each opens into rows.
    db.run(sql, shift, `[${branch}]`)
  }
  // The category itself was shifted too and gets the same level here again. An empty image is
  // stored as null, which the list endpoint leaves out of its rows.
  storeEntry(db, CATEGORIES, naming, { level, imgUrl: input.text('imgUrl') || null })
}

const deletion = (path: string, right: Right, kind: NameTable) =>
  endpoint(path, right, ({ db, input }) => {
    deleteEntry(db, kind, input.requiredNumber('id'))
    return ok()
  })

export const goodsDictionaryEndpoints = [
  endpoint('/admin/inner/goods/bland/getAllBlandJSON.ac', ({ db }) => readBrands(db)),
  endpoint('/admin/inner/goods/bland/selectBlandListJSON.ac', ({ db, input }) => {
    // All matches are read and the page is cut from them, so the total needs no second query.
    const brands = readBrands(db, input.text('searchKey'))
    const asked = paging(input.number('page'))
    return {
      ...optionListPage(sliceOf(brands, asked), brands.length, asked),
      currentPage: asked.page,
    }
  }),
  endpoint('/admin/inner/goods/bland/blandNameIsUnique.ac', ({ db, input }) => ({
    isValid: isNameFree(db, BRANDS, { id: input.number('blandId'), name: input.text('newName') }),
  })),
  endpoint('/admin/inner/goods/bland/blandSaveOrUpdate.ac', 'goodsManEdit', ({ db, input }) =>
    ok(storeEntry<Brand>(db, BRANDS, sentNaming(input))),
  ),
  deletion('/admin/inner/goods/bland/blandDelete.ac', 'goodsManEdit', BRANDS),

  endpoint('/admin/inner/goods/unit/getAllUnitJSON.ac', ({ db }) =>
    db.all<Unit>('SELECT * FROM units ORDER BY showOrder, id'),
  ),
  endpoint('/admin/inner/goods/unit/unitNameIsUnique.ac', ({ db, input }) => ({
    isValid: isNameFree(db, UNITS, { id: input.number('unitId'), name: input.text('newName') }),
  })),
  endpoint('/admin/inner/goods/unit/unitSaveOrUpdate.ac', 'unitEdit', ({ db, input }) =>
    ok(storeEntry<Unit>(db, UNITS, sentNaming(input))),
  ),
  deletion('/admin/inner/goods/unit/unitDelete.ac', 'unitEdit', UNITS),

  endpoint('/admin/inner/goods/category/categoryListJSON.ac', ({ db }) => ({
    rows: readCategories(db).map((row) => ({ ...row, imgUrl: row.imgUrl ?? undefined })),
  })),
  endpoint('/admin/inner/goods/category/categoryNameIsUnique.ac', ({ db, input }) => ({
    isValid: isNameFree(db, CATEGORIES, {
      id: input.number('categoryId'),
      name: input.text('value'),
      parentId: input.number('parentCategoryId'),
    }),
  })),
  endpoint(
    '/admin/inner/goods/category/categorySaveOrUpdate.ac',
    'goodsManEdit',
    ({ db, input }) => {
      saveCategory(db, input)
      return ok()
    },
  ),
  deletion('/admin/inner/goods/category/categoryDelete.ac', 'goodsManEdit', CATEGORIES),
]
