/*
 * Stores the two barcode rules, one for goods items and one for SKUs, and fills in barcodes that
 * are missing. A save checks the fields, then the version, and raises the version. Filling takes
 * its codes from nextBarcodes under the SKU rule, so that rule must be on first.
 */
import type { BarcodeConfig, BarcodeRules } from '@/domain/goods/types/barcodeRules'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { nextBarcodes, readRule, type RuleKind } from '../codes'
import { raiseLockVersions } from '../../books/catalogue/read'

const FILL_LIMIT = 500

function saveRule(db: Database, kind: RuleKind, sent: BarcodeConfig): void {
  const { factoryCode, startCode } = sent
  // Any status but 1 is stored as 0.
  const status = Number(sent.status === 1)
  // A rule that is on needs both fields. One that is off may leave them empty, but what is filled
  // in must still be valid.
  if ((status || factoryCode) && !/^\d{8}$/.test(factoryCode ?? '')) refuse('请检查8位厂商识别码')
  if ((status || startCode) && !/^\d{1,4}$/.test(startCode ?? '')) refuse('请检查产品代码起始值')
  const stored = readRule(db, kind)
  if (!stored) return void db.insert('barcodeConfigs', { kind, status, factoryCode, startCode })
  // Two saves from the same reading cannot both pass: the first raises the version, and the second
  // still carries the old one.
  checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion)
  const optimisticLockVersion = stored.optimisticLockVersion + 1
  db.update('barcodeConfigs', stored.id, { status, factoryCode, startCode, optimisticLockVersion })
}

function fillBarcodes(db: Database) {
  if (!readRule(db, 'sku')?.status) refuse('请先启用单品条码规则')
  const lacking = db.all<{ id: number; goodsId: number }>(
    `SELECT id, goodsId FROM goodsUnits WHERE main = 1 AND coalesce(barCode, '') = ''
     ORDER BY goodsId DESC`,
  )
  // At most 500 units a run. With 700 lacking, the reply is 500 of 700, and another run takes the
  // rest.
  const codes = nextBarcodes(db, 'sku', Math.min(lacking.length, FILL_LIMIT))
  if (lacking.length > 0 && codes.length === 0) refuse('产品代码已用完，请更换厂商识别码')
  // Fewer codes than units may come back near the end of the serials. Only units that have a code
  // are updated.
  const filled = lacking.slice(0, codes.length)
  filled.forEach(({ id }, index) => db.update('goodsUnits', id, { barCode: codes[index] }))
  raiseLockVersions(
    db,
    filled.map((unit) => unit.goodsId),
  )
  return { applyCount: filled.length, totalCount: lacking.length }
}

/**
 * The start code is a `value`, as it may come as text or as a number. The pattern test in saveRule
 * turns either into text.
 */
const RULE_SHAPE: Shape<BarcodeRules['spuBarcodeConfigVO']> = {
  id: 'number',
  optimisticLockVersion: 'number',
  status: 'number',
  factoryCode: 'text',
  startCode: 'value',
}

export const barcodeRuleEndpoints = [
  endpoint('/admin/system/barcodeconfig/spuSkuBarcodeConfigGet.ac', ({ db }) =>
    ok({ spuBarcodeConfigVO: readRule(db, 'spu'), skuBarcodeConfigVO: readRule(db, 'sku') }),
  ),
  endpoint(
    '/admin/system/barcodeconfig/spuSkuBarcodeConfigSaveOrUpdate.ac',
    'barcodeConfigView',
    ({ db, input }) => {
      const sent = input.jsonWith<BarcodeRules>(
        { spuBarcodeConfigVO: RULE_SHAPE, skuBarcodeConfigVO: RULE_SHAPE },
        'spuBarcodeConfigVO',
        'skuBarcodeConfigVO',
      )
      saveRule(db, 'spu', sent.spuBarcodeConfigVO)
      saveRule(db, 'sku', sent.skuBarcodeConfigVO)
      return ok()
    },
  ),
  endpoint('/admin/system/barcodeconfig/autoAddBarcode.ac', 'barcodeConfigView', ({ db }) =>
    ok(fillBarcodes(db)),
  ),
]
