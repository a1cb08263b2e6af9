/*
 * Keeps the freight templets that commodities refer to. The head of a templet lies in columns,
 * while its rules are one JSON text that is checked when saved and handed back whole. The default
 * mark is moved by setDefault, and newly listed SKUs take the templet that carries it.
 */
import type { DeliveryFeeTemplet, FreightRule, SavedTemplet } from '@/features/shop/types'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { readPage } from '../frame/pages'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'

const PATH = '/admin/shop/wechat/deliveryfeetemplet'
const TEMPLETS = 'SELECT id, templetName, isDefault, templateType FROM deliveryFeeTemplets'
const IN_ORDER = `${TEMPLETS} ORDER BY isDefault DESC, id`

const SHAPE: Shape<SavedTemplet> = {
  deliveryFeeTempletVO: {
    id: 'number',
    templetName: 'text',
    isDefault: 'number',
    templateType: 'number',
  },
  deliveryFeeTempletItemList: [
    {
      initNumber: 'number',
      initFee: 'number',
      continuedNumber: 'number',
      continuedFee: 'number',
      freeAmountEnable: 'number',
      freeAmount: 'number',
      deliveryFeeTempletItemAreaList: [
        { provinceId: 'number', areaName: 'text', areaType: 'number' },
      ],
    },
  ],
}

function setDefault(db: Database, id: number): void {
  // One statement gives the matching row 1 and all others 0, so two templets can't both end up as
  // default.
  db.run('UPDATE deliveryFeeTemplets SET isDefault = (id = ?)', id)
}

/**
 * The first rule is the general one, and its areas aren't looked at. The others name provinces,
 * each of which may occur only once across all of them.
 */
function checkRules(rules: FreightRule[]): void {
  const [general, ...others] = rules
  const provinces = others.flatMap((rule) => rule.deliveryFeeTempletItemAreaList ?? [])
  const ids = provinces.map(({ provinceId }) => provinceId)
  // If province 330000 stands in two rules, there are two ids but a set of one, and the save is
  // refused. An empty list of rules fails for want of a general one.
  if (!general || new Set(ids).size < ids.length) refuse('运费规则有误')
  for (const rule of rules) {
    const { initNumber, continuedNumber, initFee, continuedFee } = rule
    // Comparisons with undefined or NaN are false, so a missing number is refused as well. Fees
    // may be 0, but the numbers of units may not.
    const isSound = initNumber > 0 && continuedNumber > 0 && initFee >= 0 && continuedFee >= 0
    if (!isSound) refuse('运费规则有误')
  }
}

function save({ db, input }: Call) {
  const sent = input.jsonWith<SavedTemplet>(
    SHAPE,
    'deliveryFeeTempletVO',
    'deliveryFeeTempletItemList',
  )
  const { id, templetName, isDefault, templateType } = sent.deliveryFeeTempletVO
  if (!templetName) refuse('请输入运费类型名称！')
  checkRules(sent.deliveryFeeTempletItemList)
  const items = JSON.stringify(sent.deliveryFeeTempletItemList)
  // Any templateType but 2 is stored as 1. isDefault starts at 0 and is raised only by setDefault
  // below, so a templet saved without the flag gives the mark up.
  const values = { templetName, templateType: templateType === 2 ? 2 : 1, items, isDefault: 0 }
  if (id && !db.value('SELECT 1 FROM deliveryFeeTemplets WHERE id = ?', id)) refuse('模板不存在')
  if (id) db.update('deliveryFeeTemplets', id, values)
  // An id of 0 or none creates a templet, and the new id is what setDefault then needs.
  const savedId = id || db.insert('deliveryFeeTemplets', values)
  if (isDefault) setDefault(db, savedId)
  return ok(undefined, '保存成功！')
}

function readOne({ db, input }: Call) {
  const id = input.requiredNumber('templetId')
  const deliveryFeeTempletVO =
    db.get<DeliveryFeeTemplet>(`${TEMPLETS} WHERE id = ?`, id) ?? refuse('模板不存在')
  const items = db.value<string>('SELECT items FROM deliveryFeeTemplets WHERE id = ?', id) ?? '[]'
  return ok({ deliveryFeeTempletVO, deliveryFeeTempletItemList: JSON.parse(items) })
}

function listTemplets(call: Call) {
  const { rows, ...page } = readPage<DeliveryFeeTemplet>(call, IN_ORDER, {})
  // Each row is wrapped as in the reply of readOne, but without its rules.
  return { ...page, rows: rows.map((templet) => ({ deliveryFeeTempletVO: templet })) }
}

/**
 * Builds a rule for the seed. Left without provinces, it has an empty area list and serves as the
 * general rule.
 */
const rule = (initFee: number, continuedFee: number, provinces: [number, string][] = []) => ({
  initNumber: 1,
  initFee,
  continuedNumber: 1,
  continuedFee,
  freeAmountEnable: 0,
  deliveryFeeTempletItemAreaList: provinces.map(([provinceId, areaName]) => ({
    provinceId,
    areaName,
    areaType: 1,
    isSelected: true,
  })),
})

/**
 * Written straight to the table, without the checks of save, so the rules here must satisfy them
 * by themselves and only one templet may be marked default. In the first, freeAmountEnable follows
 * the spread and so overrides the 0 from rule.
 */
function seed(db: Database): void {
  db.insert('deliveryFeeTemplets', {
    templetName: '普通快递',
    isDefault: 1,
    templateType: 1,
    items: JSON.stringify([{ ...rule(6, 2), freeAmountEnable: 1, freeAmount: 99 }]),
  })
  db.insert('deliveryFeeTemplets', {
    templetName: '大件按重量',
    isDefault: 0,
    templateType: 2,
    items: JSON.stringify([rule(8, 3)]),
  })
}

export const freightArea: Area = {
  seed,
  endpoints: [
    endpoint(`${PATH}/deliveryFeeTempletListJSONNew.ac`, listTemplets),
    endpoint(`${PATH}/refurbishedDeliveryFeeTempletListJSON.ac`, ({ db }) =>
      db.all('SELECT id, templetName FROM deliveryFeeTemplets ORDER BY isDefault DESC, id'),
    ),
    endpoint(`${PATH}/getDeliveryFeeTempletInfoByTempletId.ac`, readOne),
    endpoint(`${PATH}/saveOrUpdate.ac`, 'freightConfig', save),
    endpoint(`${PATH}/deliveryFeeTempletDelete.ac`, 'freightConfig', ({ db, input }) => {
      // Free shipping would take its place, and nobody would notice.
      const isDeleted = db.deleteUnlessUsed('deliveryFeeTemplets', 'id', input.requiredNumber('id'))
      return isDeleted ? ok(undefined, '删除成功！') : refuse('该模板已有商品使用，不能删除')
    }),
    endpoint(`${PATH}/setIsDefault.ac`, 'freightConfig', ({ db, input }) => {
      setDefault(db, input.requiredNumber('id'))
      return ok(undefined, '设置成功！')
    }),
  ],
}
