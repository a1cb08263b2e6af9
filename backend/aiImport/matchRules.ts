/*
 * Stores which goods fields belong to a printed label, together with the separators for splitting
 * its text. Reading looks rules up by a list of labels; saving clears the sent labels first and
 * then inserts their new rules.
 */
import type { AiGoodsMatchRule } from '@/features/aiImport/rules/matchRules'
import { type Area, endpoint } from '../frame/area'
import { IN_LIST } from '../frame/database'
import { ok } from '../frame/replies'
import type { Shape } from '../frame/shapes'

const SHAPE: Shape<AiGoodsMatchRule> = {
  fieldName: 'text',
  bindFieldName: 'text',
  separatorType: 'number',
  customSeparator: 'text',
  innerSeparatorType: 'number',
  innerCustomSeparator: 'text',
}

/** Which fields the shop has bound to the printed labels of its suppliers' papers. */
export const matchRulesArea: Area = {
  schema: `
    CREATE TABLE aiGoodsMatchRules (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      fieldName TEXT NOT NULL,
      bindFieldName TEXT NOT NULL,
      separatorType INTEGER,
      customSeparator TEXT,
      innerSeparatorType INTEGER,
      innerCustomSeparator TEXT
    );
  `,
  endpoints: [
    endpoint('/admin/inner/aiGoodsMatchRule/queryList.ac', ({ db, input }) => {
      // The labels travel as one JSON parameter, so the statement stays the same for any number of
      // them.
      const sql = `SELECT * FROM aiGoodsMatchRules WHERE fieldName ${IN_LIST} ORDER BY id`
      return ok(db.all<AiGoodsMatchRule>(sql, JSON.stringify(input.list('fieldNameList'))))
    }),

    // The rules of a label are replaced as a whole. One without a field leaves it without any.
    endpoint('/admin/inner/aiGoodsMatchRule/saveOrUpdateBatch.ac', ({ db, input }) => {
      const rules = input.jsonList<AiGoodsMatchRule>(SHAPE)
      // Labels come from all the rules sent, before those without a field are dropped, or such a
      // label would keep its old rules. A missing label becomes '' both here and in the insert, so
      // that the two agree and the NOT NULL column is satisfied.
      const labels = JSON.stringify(rules.map(({ fieldName }) => fieldName ?? ''))
      db.run(`DELETE FROM aiGoodsMatchRules WHERE fieldName ${IN_LIST}`, labels)
      for (const rule of rules.filter(({ bindFieldName }) => bindFieldName)) {
        // A separator type of 0 is stored as null, just like a missing one.
        db.insert('aiGoodsMatchRules', {
          fieldName: rule.fieldName ?? '',
          bindFieldName: rule.bindFieldName,
          separatorType: rule.separatorType || null,
          customSeparator: rule.customSeparator,
          innerSeparatorType: rule.innerSeparatorType || null,
          innerCustomSeparator: rule.innerCustomSeparator,
        })
      }
      return ok()
    }),
  ],
}
