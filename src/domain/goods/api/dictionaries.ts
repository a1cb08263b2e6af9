/*
 * Describes brands, units and goods categories to the shared dictionary code, and supplies the
 * functions that read them. Each description joins the paths, texts, starting values and name
 * check of one kind with its reader and the cached lists that hold it. The full lists come through
 * the HTTP cache; brands can also be had page by page and searched. Rows are given default values
 * first and filtered by their id afterwards.
 */
import { toCategory } from './records'
import {
  diraServices,
  HttpActionConstant,
  listOf,
  type OptionListPage,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { isStored } from '@/foundation/core/http/identified'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import { saveEntry, type Dictionary } from '@/foundation/widgets'
import { markGoodsStale } from '../staleMarks'
import type { Brand, Category } from '../types'
import type { Unit } from '../types/units'

/**
 * These paths serve twice: the readers fetch by them, and cachedLists names them. A list that is
 * newly read through the cache belongs in both places.
 */
const { BLANDLIST, BLANDLISTBYPAGE, CATEGORYLIST, UNITLIST } = HttpActionConstant

/**
 * Brands stand in two cached lists, the full one and the first page without a search, so
 * cachedLists names both. Unlike units and categories, they have no onChanged.
 */
export const brands: Dictionary<Brand> = {
  noun: '品牌',
  right: 'goodsManEdit',
  blank: { name: '', isShow: 1, showOrder: 100 },
  paths: {
    save: '/admin/inner/goods/bland/blandSaveOrUpdate.ac',
    delete: '/admin/inner/goods/bland/blandDelete.ac',
  },
  read: () => getAllBlandList(),
  nameCheck: {
    path: '/admin/inner/goods/bland/blandNameIsUnique.ac',
    form: ({ id, name }) => ({ newName: name, blandId: id }),
  },
  texts: { nameTaken: '品牌名称已存在！', inUse: '删除失败，不能删除已被使用的品牌！' },
  cachedLists: [BLANDLIST, BLANDLISTBYPAGE],
}

export const units: Dictionary<Unit> = {
  noun: '单位',
  right: 'unitEdit',
  blank: { name: '', enable: 1, showOrder: 100 },
  paths: {
    save: '/admin/inner/goods/unit/unitSaveOrUpdate.ac',
    delete: '/admin/inner/goods/unit/unitDelete.ac',
  },
  read: () => getUnits(),
  nameCheck: {
    path: '/admin/inner/goods/unit/unitNameIsUnique.ac',
    form: ({ id, name }) => ({ newName: name, unitId: id }),
  },
  texts: { nameTaken: '单位名称已存在！', inUse: '删除失败，不能删除已被使用的单位！' },
  cachedLists: [UNITLIST],
  onChanged: markGoodsStale,
}

export const categories: Dictionary<Category> = {
  noun: '分类',
  right: 'goodsManEdit',
  blank: { name: '', pid: 0, isShow: 1, ifShow: 1, showOrder: 100 },
  paths: {
    save: '/admin/inner/goods/category/categorySaveOrUpdate.ac',
    delete: '/admin/inner/goods/category/categoryDelete.ac',
  },
  read: () => getCategoryList(),
  nameCheck: {
    path: '/admin/inner/goods/category/categoryNameIsUnique.ac',
    // The name goes out as `value`, not newName as for brands and units, and the parent's id goes
    // with it.
    form: ({ id, name, pid }) => ({ parentCategoryId: pid, value: name, categoryId: id }),
  },
  texts: {
    nameMissing: '请填写分类名称！',
    nameTaken: '分类名称已存在！',
    inUse: '删除失败，不能删除已被使用的分类！',
  },
  cachedLists: [CATEGORYLIST],
  onChanged: () => markStale('goodsCategories'),
}

const toUnit = (sent: Sent<Unit>) => filled<Unit>({ id: 0, name: '' }, sent)

/**
 * A unit sent without an id carries 0 by the time isStored judges it, so the mapping has to come
 * before the filter.
 */
export async function getUnits(): Promise<Unit[]> {
  return listOf(await diraServices.httpCacheGet.get<Unit[]>(UNITLIST))
    .map(toUnit)
    .filter(isStored)
}

/**
 * The sign of the id decides, so an id of 0 is dropped like -1.
 */
export async function getCategoryList(): Promise<Category[]> {
  const reply = await diraServices.httpCacheGet.get<RowsPage<Category>>(CATEGORYLIST)
  // -1 is the cloud's own entry for goods without a category, which the pickers bring themselves.
  return pageOf(unlessRefused(reply), toCategory).rows.filter(({ id }) => id > 0)
}

const toBrand = (sent: Sent<Brand>) => filled<Brand>({ id: 0, name: '' }, sent)

export async function getAllBlandList(): Promise<Brand[]> {
  return listOf(await diraServices.httpCacheGet.get<Brand[]>(BLANDLIST))
    .map(toBrand)
    .filter(isStored)
}

export async function getBlandPage(page: number, searchKey: string) {
  type Reply = OptionListPage<Brand>
  // Page 1 and an empty search are left out: page 1 with "tea" sends the searchKey alone, page 2
  // without a search sends only the page.
  const form = { ...(page > 1 && { page }), ...(searchKey && { searchKey }) }
  // Only the first page without a search goes through the cache. Any other request is posted to
  // the same path with its form.
  const reply =
    page === 1 && !searchKey
      ? await diraServices.httpCacheGet.get<Reply>(BLANDLISTBYPAGE)
      : await diraServices.postEncode<Reply>(BLANDLISTBYPAGE, form)
  const { rows, total } = pageOf(unlessRefused(reply), toBrand)
  // The total is taken before the filter, so it may be higher than the number of rows given.
  return { rows: rows.filter(isStored), total }
}

/** Gives the new brand, or nothing when the name is taken (the user is told). */
export const createBland = (name: string) =>
  saveEntry(
    brands,
    { ...brands.blank, name },
    { saidOfSuccess: '品牌保存成功！', saidOfFailure: '品牌保存失败！' },
  )
