/*
 * Gathers the endpoints of the small lists and adds two of its own for stores, one giving rows and
 * one giving options for a select box. Both search the name, read all matches and slice the asked
 * page from them, so the total is the length of the full result.
 */
import type { ComStore, ComStoreOption } from '@/store/types'
import { endpoint, type Area } from '../frame/area'
import { optionListPage, paging, rowsPage, sliceOf } from '../frame/replies'
import { barcodeRuleEndpoints } from './barcodeRules'
import { clientItemEndpoints } from './clientItems'
import { goodsDictionaryEndpoints } from './goodsDictionaries'
import { specEndpoints } from './specs'
import { SPEC_TEMPLATES } from './specTemplates'

const comStoreList = endpoint('/admin/comstore/comStoreListJSON.ac', ({ db, input }) => {
  // instr matches case exactly and gives % and _ no special meaning, unlike LIKE.
  const sql = 'SELECT id, name AS storeName FROM stores WHERE instr(name, ?) ORDER BY id'
  const stores = db.all<ComStore>(sql, input.text('searchKey'))
  const asked = paging(input.number('page'))
  return rowsPage(sliceOf(stores, asked), stores.length, asked)
})

/**
 * The same search as comStoreList, with the columns renamed to val and text and the page number
 * added to the reply.
 */
const comStoreOptions = endpoint('/admin/comstore/comStoreSelectListJSON.ac', ({ db, input }) => {
  const sql = 'SELECT id AS val, name AS text FROM stores WHERE instr(name, ?) ORDER BY id'
  const stores = db.all<ComStoreOption>(sql, input.text('searchKey'))
  const asked = paging(input.number('page'))
  return {
    ...optionListPage(sliceOf(stores, asked), stores.length, asked),
    currentPage: asked.page,
  }
})

/** The small lists from which other records are described: brands, units, specs and their like. */
export const dictionariesArea: Area = {
  endpoints: [
    ...goodsDictionaryEndpoints,
    ...specEndpoints,
    ...clientItemEndpoints,
    ...barcodeRuleEndpoints,
    comStoreList,
    comStoreOptions,
  ],
  // The spec templates are fetched as a plain JSON file, so the route is set on the app directly
  // instead of through endpoint.
  mount(app) {
    app.get('/cdn/res/business/download/zel/data/specImport.json', (context) =>
      context.json(SPEC_TEMPLATES),
    )
  },
}
