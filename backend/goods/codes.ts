/*
 * Issues and looks up the two codes of goods: barcodes under a stored rule, and goods numbers from
 * a prefix and a serial. Barcodes are only worked out from the highest one in use and are not
 * reserved, so a caller that wants more must hand back the last it got. Goods numbers are written
 * to issuedGoodsSns as they are given out and do not come twice. The endpoints wrap these two
 * generators and also check codes for use elsewhere.
 */
import type { BarcodeConfig, BarcodeInfo } from '@/domain/goods/types/barcodeRules'
import type { GoodsUnit } from '@/domain/goods/types/units'
import { endpoint } from '../frame/area'
import type { Input } from '../frame/input'
import { ok, refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import { toEan13 } from '../books/catalogue/ean'
import { type Database, IN_LIST } from '../frame/database'
import type { Shape } from '../frame/shapes'
import { PUBLIC_BARCODES } from '../books/catalogue/seed/publicBarcodes'

export type RuleKind = 'spu' | 'sku'
type StoredRule = BarcodeConfig & { id: number; optimisticLockVersion: number }

const MAX_AMOUNT = 3000
const GENERATOR_OFF = 3
/**
 * Bounds the serial a client may send. Far above it, near 2 ** 53, adding one no longer changes a
 * number, and the search for a free serial would not end.
 */
const LARGEST_SERIAL = 10 ** 12

export function readRule(db: Database, kind: RuleKind) {
  const sql = `
    SELECT id, barcodeType, status, factoryCode, startCode, optimisticLockVersion
    FROM barcodeConfigs WHERE kind = ?`
  return db.get<StoredRule>(sql, kind)
}

/** The codes after `last` and the highest one in use under the rule. None while the rule is off. */
export function nextBarcodes(db: Database, kind: RuleKind, amount: number, last = ''): string[] {
  const rule = readRule(db, kind)
  // A rule without a factory code counts as off.
  if (!rule?.status || !rule.factoryCode) return []
  const { factoryCode, startCode } = rule
  // Twelve digits stand before the check digit: a factory code of 8 leaves 4 for the serial.
  const width = 12 - factoryCode.length
  // The pattern admits only 13 digits that begin with the factory code. At equal length the
  // greatest text is also the greatest number. Codes of units and of goods items are searched
  // together, so neither kind runs into the other's.
  const highest = db.value<string>(
    `SELECT max(code) FROM (SELECT barCode AS code FROM goodsUnits UNION ALL SELECT spuBarCode FROM spus)
     WHERE code GLOB ?`,
    factoryCode + '[0-9]'.repeat(width + 1),
  )
  // Cuts out the serial without the check digit: under 69123456, a code that begins 691234560012
  // gives 12. A code with another beginning gives 0 and so has no say in the maximum below.
  const serialOf = (code?: string | null) =>
    code?.startsWith(factoryCode) ? Number(code.slice(factoryCode.length, 12)) || 0 : 0
  // With a start of 100, a highest serial of 12 and no last code, this is max(100, 13, 1) = 100.
  // Once 100 is in use it is 101.
  const first = Math.max(Number(startCode), serialOf(highest) + 1, serialOf(last) + 1)
  // Serials that outgrow the width are dropped, so the result can be shorter than asked: from 9998
  // with width 4, an amount of 5 gives two codes.
  return Array.from({ length: amount }, (_, index) => String(first + index).padStart(width, '0'))
    .filter((productCode) => productCode.length === width)
    .map((productCode) => toEan13(factoryCode + productCode))
}

function nextByRule(db: Database, kind: RuleKind) {
  // The list is empty when the rule is off and also when its serials are used up. Both end in a
  // refusal.
  const [nextBarcode] = nextBarcodes(db, kind, 1)
  return nextBarcode ? ok({ barcodeConfig: readRule(db, kind), nextBarcode }) : refuse('')
}

export function issueGoodsSns(db: Database, amount: number): string[] {
  // Number() lets the setting be stored as 1 or as text.
  if (Number(readSetting(db, 'goodsSngennerator.enable')) !== 1) {
    refuse('尚未开启自动生成货号，请填写货号或前往设置', { statusCode: GENERATOR_OFF })
  }
  return countGoodsSns(db, amount).goodsSns
}

/** Free numbers after the serial `from`, and the last serial that was tried. */
function countGoodsSns(db: Database, amount: number, from = 0) {
  const prefix = readSetting<string>(db, 'goodsSngennerator.prefix') ?? ''
  const width = Number(readSetting(db, 'goodsSngennerator.length') ?? 5)
  const isTaken = (goodsSn: string) =>
    db.value(
      'SELECT 1 FROM skus WHERE goodsSn = :goodsSn UNION SELECT 1 FROM issuedGoodsSns WHERE goodsSn = :goodsSn',
      { goodsSn },
    )
  const goodsSns: string[] = []
  // Starts at the count of SKUs to skip most numbers in use: with 120 SKUs and width 5, the first
  // try is the prefix and 00121. A serial longer than the width is kept whole.
  let serial = Math.max(from, db.value<number>('SELECT count(*) FROM skus') ?? 0)
  while (goodsSns.length < amount) {
    const goodsSn = prefix + String(++serial).padStart(width, '0')
    if (isTaken(goodsSn)) continue
    // Booked at once, so the next round and later calls see it as taken, even if no SKU is ever
    // saved with it.
    db.insert('issuedGoodsSns', { goodsSn })
    goodsSns.push(goodsSn)
  }
  return { goodsSns, serial }
}

const amountOf = (input: Input) => Math.min(input.requiredNumber('amount'), MAX_AMOUNT)

/** For an import, also where the shop does not show the numbers and so has no generator on. */
const continueGoodsSns = (path: string) =>
  endpoint(path, 'goodsManEdit', ({ db, input }) => {
    // A fraction is cut off, and a negative number gives way to the count of SKUs.
    const from = Math.trunc(Math.min(input.number('nextNumber') ?? 0, LARGEST_SERIAL))
    // The last serial tried goes back as nextNumber. Sent in again, it makes the next portion
    // start one higher.
    const { goodsSns: goodSns, serial: nextNumber } = countGoodsSns(db, amountOf(input), from)
    return ok({ nextNumber, goodSns })
  })

/** For an import. Only the first entry tells of the rule, also when that is off and there is no code. */
const continueBarcodes = (path: string, kind: RuleKind) =>
  endpoint(path, ({ db, input }) => {
    // The last code of the former portion comes in as nextBarcode. Without it each portion would
    // begin at the same code, as nothing was stored.
    const codes = nextBarcodes(db, kind, amountOf(input), input.text('nextBarcode'))
    const { status = 0 } = readRule(db, kind) ?? {}
    const [first = '', ...others] = codes
    return ok([
      { nextBarcode: first, barcodeConfig: { status } },
      ...others.map((nextBarcode) => ({ nextBarcode })),
    ])
  })

interface BarCodeSummary {
  skuBarCodeList: { goodsSn: string; barCode: string[] }[]
  spuBarCode: string
  spuId: number | null
}

/** The SKUs that are named by number belong to the goods item, or are about to join it. */
function usedElsewhere(db: Database, { skuBarCodeList, spuBarCode, spuId }: BarCodeSummary) {
  // Empty codes are left out, or goods without a barcode would clash with each other.
  const codes = [spuBarCode, ...skuBarCodeList.flatMap((sku) => sku.barCode)].filter(Boolean)
  // The parameters go in the order goods numbers, codes, goods item. A new item passes 0 for its
  // id, as a comparison with NULL would let no row through.
  const sql = `
    SELECT DISTINCT barCode FROM (
      SELECT barCode, spuId FROM goodsUnits JOIN skus ON skus.id = goodsId WHERE NOT goodsSn ${IN_LIST}
      UNION ALL SELECT spuBarCode, id FROM spus)
    WHERE barCode ${IN_LIST} AND spuId <> ?`
  const goodsSns = skuBarCodeList.map((sku) => sku.goodsSn)
  return db.all<{ barCode: string }>(
    sql,
    JSON.stringify(goodsSns),
    JSON.stringify(codes),
    spuId ?? 0,
  )
}

const BAR_CODE_SUMMARY_SHAPE: Shape<BarCodeSummary> = {
  skuBarCodeList: [{ goodsSn: 'text', barCode: ['text'] }],
  spuBarCode: 'text',
  spuId: 'number',
}

export const codeEndpoints = [
  endpoint('/admin/system/barcodeconfig/getNextBarcode.ac', ({ db }) => nextByRule(db, 'sku')),
  endpoint('/admin/system/barcodeconfig/getSpuNextBarcode.ac', ({ db }) => nextByRule(db, 'spu')),
  endpoint('/admin/system/barcodeconfig/getMultipleNextBarcode.ac', ({ db, input }) =>
    ok(nextBarcodes(db, 'sku', amountOf(input)).map((nextBarcode) => ({ nextBarcode }))),
  ),
  endpoint('/admin/inner/goods/generateOneGoodsSn.ac', 'goodsManEdit', ({ db }) =>
    ok({ nextGoodsSn: issueGoodsSns(db, 1)[0] }),
  ),
  endpoint('/admin/inner/goods/generateMultipleGoodsSn.ac', 'goodsManEdit', ({ db, input }) =>
    ok(issueGoodsSns(db, amountOf(input))),
  ),
  continueGoodsSns('/admin/inner/goods/generateGoodsSnByNextNumber.ac'),
  continueGoodsSns('/admin/inner/goods/generateGoodsSnByNextNumberNew.ac'),
  continueBarcodes('/admin/system/barcodeconfig/getMultipleNextBarcodeByNextBarcode.ac', 'sku'),
  continueBarcodes('/admin/system/barcodeconfig/getMultipleSpuNextBarcodeByNextBarcode.ac', 'spu'),
  endpoint('/admin/inner/v2/goods/checkBarCodeDuplicate.ac', ({ db, input }) =>
    ok(usedElsewhere(db, input.jsonWith<BarCodeSummary>(BAR_CODE_SUMMARY_SHAPE, 'skuBarCodeList'))),
  ),
  endpoint('/admin/inner/goods/queryGoodsUntiByBarCode.ac', ({ db, input }) => {
    // The whole list is bound as one JSON text, so its length does not change the statement.
    const sql = `SELECT barCode FROM goodsUnits WHERE barCode ${IN_LIST}`
    const codes = JSON.stringify(input.jsonList<string>('text'))
    return ok(db.all<Pick<GoodsUnit, 'barCode'>>(sql, codes))
  }),
  endpoint('/admin/inner/goods/getBarcodeInfo.ac', ({ input }) => {
    const barcode = input.text('barcode')
    const known = Object.values(PUBLIC_BARCODES).find((info) => info.barcode === barcode)
    return ok<BarcodeInfo>(known ?? refuse('查无此商品信息'))
  }),
]
