/*
 * Puts the import's area together from the match rules, the goods endpoints declared here and the
 * recognition page. Finding goods asks for no right, while inserting and extending need
 * goodsManEdit.
 */
import { type Area, endpoint, joinAreas } from '../frame/area'
import { ok } from '../frame/replies'
import { findMatchedGoods } from './matchedGoods'
import { matchRulesArea } from './matchRules'
import { SHARED_VALUE } from './papers'
import { recognitionPageArea } from './recognitionPage'
import { extendGoods, insertGoods } from './storeGoods'

const goodsArea: Area = {
  seed(db) {
    // Grouping by property adds the shared value once for colours and once for sizes, each time in
    // that property's group with the lowest id.
    const sql = `INSERT INTO specValues (propertyId, groupId, name) SELECT propertyId, min(specGroups.id), ?
      FROM specGroups JOIN specs ON specs.id = propertyId WHERE specs.name IN ('颜色', '尺码')
      GROUP BY propertyId`
    db.run(sql, SHARED_VALUE)
  },
  endpoints: [
    endpoint('/admin/inner/v2/goods/aiQueryGoodsList.ac', (call) => ok(findMatchedGoods(call))),
    endpoint('/admin/inner/v2/goods/aiInsertGoods.ac', 'goodsManEdit', (call) =>
      ok(insertGoods(call)),
    ),
    endpoint('/admin/inner/v2/goods/aiUpdateGoods.ac', 'goodsManEdit', (call) =>
      ok(extendGoods(call)),
    ),
  ],
}

export const aiImportArea = joinAreas(matchRulesArea, goodsArea, recognitionPageArea)
