import type { ComStore, ComStoreOption } from '@/domain/company/types'
import { endpoint, type Area } from '../frame/area'
import { optionListPage, paging, rowsPage, sliceOf } from '../frame/replies'
import { choiceEndpoints } from './choices'

const comStoreList = endpoint('/admin/comstore/comStoreListJSON.ac', ({ db, input }) => {
  const sql = 'SELECT id, name AS storeName FROM stores WHERE instr(name, ?) ORDER BY id'
  const stores = db.all<ComStore>(sql, input.text('searchKey'))
  const asked = paging(input.number('page'))
  return rowsPage(sliceOf(stores, asked), stores.length, asked)
})

const comStoreOptions = endpoint('/admin/comstore/comStoreSelectListJSON.ac', ({ db, input }) => {
  const sql = 'SELECT id AS val, name AS text FROM stores WHERE instr(name, ?) ORDER BY id'
  const stores = db.all<ComStoreOption>(sql, input.text('searchKey'))
  const asked = paging(input.number('page'))
  return {
    ...optionListPage(sliceOf(stores, asked), stores.length, asked),
    currentPage: asked.page,
  }
})

export const companyArea: Area = { endpoints: [comStoreList, comStoreOptions, ...choiceEndpoints] }
