/*
 * Makes the rows for stock, goods, scale, cost and tracking settings. The makers read the present
 * values of `edited` and return plain descriptions, with false in place of a row whose condition
 * fails. Setters write back to `edited`, and the rows are then built anew from it. Stock in/out
 * and batch management exclude each other: whichever is switched on second is set back by its
 * `after` handler.
 */
import { AppContext } from '@/foundation/core/appContext'
import { BatchSnGeneratorEnable } from '@/foundation/core/constants/batchSnGenerator'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, showAlert, showConfirm, toastShow } from '@/foundation/platform'
import { isCustomFormat, LONGEST_BATCH_SN, sampleBatchSn } from '../parameters'
import { options, type Page, rowsOf, type Rows } from './row'

const EXCLUDE_EACH_OTHER = '当前版本暂不支持出入库功能和批次管理功能同时开启'

/**
 * Both limits take as many decimals as quantities do, and may be negative.
 */
export function stockWarningRows({ edited }: Page): Rows {
  const { number } = rowsOf(edited)
  const look = { places: ServerConfig.quantityPrecision, negative: true }
  return [
    number('warnNumberTop', '库存预警上限', { ...look, placeholder: '默认库存预警上限' }),
    number('warnNumberLow', '库存预警下限', { ...look, placeholder: '默认库存预警下限' }),
  ]
}

export function goodsRows({ edited }: Page): Rows {
  const { text, toggle } = rowsOf(edited)
  const { showGoodsSn } = AppContext.industryConfig
  // Both conditions must hold: in an industry without goods numbers the prefix and length rows
  // stay away even if the generator is stored as on.
  const isGenerated = showGoodsSn && edited['goodsSngennerator.enable']
  return [
    toggle('saleNegativeStore', '负库存销售', { tip: '库存不足时，允许继续进行销售 /调拨' }),
    showGoodsSn && toggle('goodsSngennerator.enable', '货号自动生成'),
    isGenerated && text('goodsSngennerator.prefix', '货号前缀', '输入货号前缀'),
    isGenerated && text('goodsSngennerator.length', '数字长度', '货号数字位的长度'),
    toggle('allowSameSpuBarcode', '商品条码允许重复', {
      tip: '启用后，商品之间的商品条码允许重复',
    }),
    toggle('allowSameSkuBarcode', '单品条码允许重复', { tip: '启用后，单品条码/单位条码允许重复' }),
  ]
}

const STOCK_KINDS = options(['currentNumber', '当前库存'], ['availableNumber', '可用库存'])

export function storeOutRows({ edited }: Page): Rows {
  const { choice, toggle } = rowsOf(edited)
  const tip =
    '设置启用后，销售、采购等业务都会经过出库、入库，并由仓管员统一管理出入库。（注：设置后需要退出重新登录方才生效）'
  // By the time this runs, `toggle` has already written true. With batches on, the switch goes
  // back to false and the exclusion is explained; with batches off, it stays true and the tip is
  // shown. Switching off says nothing.
  async function after(isOn: boolean) {
    if (!isOn) return
    edited.woutOrWinStore = !edited.goodsBatchEnable
    await showAlert(edited.goodsBatchEnable ? EXCLUDE_EACH_OTHER : tip)
  }
  // The three dependent rows hang on this. Hiding them leaves their settings as they are, so they
  // return with the same values.
  const isUsed = edited.woutOrWinStore
  return [
    toggle('skuEnable', '商品多规格', {
      tip: '设置启用后，商品将根据所设置的规格划分为不同的单品，比如颜色，尺寸等，从而实现更精细化的管理',
    }),
    toggle('woutOrWinStore', '出入库功能', { tip, after }),
    isUsed && choice('storedNumberJudgeWay', '负库存依据', STOCK_KINDS),
    isUsed &&
      toggle('showStoreOutPrice', '出库单显示价格', {
        tip: '设置启用后，待出库单和出库单将会显示对应销售单中的折后价和折后金额',
      }),
    isUsed &&
      toggle('otherCostAvailable', '出库单其他费用为零', {
        tip: '设置启用后，销售单中[去出库]、[全部出库] 时对应出库单的其他费用均默认为0; 关闭后，销售单中 [去出库] 时对应出库单的其他费用与销售单一致，[全部出库] 时对应出库单的其他费用默认为0。',
      }),
  ]
}

const pickScaleCodeType = defineWindow(() => import('../ScaleCodeTypes.vue'))

/**
 * `scale` is the nested object inside `edited`, not a copy, so writing to its fields changes the
 * settings that will be saved.
 */
export function scaleRows({ edited: { electronicWeigher: scale } }: Page): Rows {
  // The state is kept as text, '1' for on and '2' for off. Number('1') is 1 and counts as on; a
  // missing or other value counts as off.
  const isUsed = Number(scale.enable) === 1
  async function chooseType() {
    // When the window answers with null or undefined, the present type stays.
    scale.bacodeType = (await pickScaleCodeType({ current: scale.bacodeType })) ?? scale.bacodeType
  }
  // The two precision rows only inform. With nothing stored they read 2 decimals for the amount
  // and 3 for the weight.
  return [
    {
      kind: 'switch',
      label: '电子秤(条码识别)',
      value: isUsed,
      set: (isOn) => (scale.enable = isOn ? '1' : '2'),
    },
    isUsed && {
      kind: 'link',
      label: '电子秤条码类型',
      text: scale.bacodeType,
      placeholder: '请选择',
      open: chooseType,
    },
    isUsed && { kind: 'fact', label: '条码金额精度', text: `${scale.amountPrecision ?? 2}位小数` },
    isUsed && { kind: 'fact', label: '条码重量精度', text: `${scale.weightPrecision ?? 3}位小数` },
  ]
}

const COST_WAYS = options<string>(['mwa', '移动加权平均'], ['factoryPrice', '商品采购价'])
const TRANSFER_PRICES = options<string>(
  ['', '不显示'],
  ['storeCostPrice', '调出仓库成本价'],
  ['factoryPrice', '商品采购价'],
)

export function costRows({ edited }: Page): Rows {
  const { choice } = rowsOf(edited)
  return [
    choice('goodsCostAlgorithm', '库存成本算法', COST_WAYS, { helpKey: 'HELP_COST_ALGORITHM' }),
    choice('storeTransferOrderPrice', '调拨单显示金额', TRANSFER_PRICES),
  ]
}

/**
 * Serves both as the list of choices and as the table in which the stored value is looked up.
 */
const GENERATORS = Object.values(BatchSnGeneratorEnable)

function batchNumberRows({ edited: { batchSnGenerator: format } }: Page): Rows {
  const isCustom = isCustomFormat(format)
  // `Number` lets a stored text match a numeric label. A value that matches no label falls back to
  // the stop entry, so the row has a choice and a tip to show.
  const generator =
    GENERATORS.find(({ label }) => label === Number(format.enable)) ??
    BatchSnGeneratorEnable.batchSnGeneratorStop
  // A length above the limit is announced and cut down: with the 20 that the message names, 25
  // becomes 20, while 20 itself passes silently. A cleared field stores 0.
  function setLength(length?: number | null) {
    if (length && length > LONGEST_BATCH_SN) toastShow('数字长度上限为20且只能输入数字')
    format.length = Math.min(length ?? 0, LONGEST_BATCH_SN)
  }
  return [
    {
      kind: 'choice',
      label: '自动生成批次号',
      tip: generator.mainTipsMessage + (isCustom ? sampleBatchSn(format) : ''),
      options: GENERATORS.map(({ label, name }) => ({ value: label, text: name })),
      value: generator.label,
      // A choice may hand over text, while the format keeps a number.
      set: (way) => (format.enable = Number(way)),
    },
    isCustom && {
      kind: 'text',
      label: '批次号前缀',
      placeholder: '请输入',
      value: format.prefix,
      // A cleared field is stored as an empty text, not as null or undefined.
      set: (prefix) => (format.prefix = prefix ?? ''),
    },
    isCustom && {
      kind: 'number',
      label: '数据长度',
      placeholder: '请输入',
      places: 0,
      value: format.length,
      set: setLength,
    },
  ]
}

export function trackingRows(page: Page): Rows {
  const { edited } = page
  const { toggle } = rowsOf(edited)
  async function after(isOn: boolean) {
    if (!isOn) {
      const question = '停用批次后, 有批次库存数据错误的风险，请确认是否需要关闭批次?'
      // The switch is already off while the question stands, which hides the batch rows for that
      // time. Confirming gives true, so the value stays false; cancelling gives false, so it
      // returns to true and the rows come back.
      edited.goodsBatchEnable = !(await showConfirm(question, { buttons: ['取消', '确认'] }))
    } else if (edited.woutOrWinStore) {
      // Set back before the message, so the switch already shows off while the user reads it.
      edited.goodsBatchEnable = false
      await showAlert(EXCLUDE_EACH_OTHER)
    }
  }
  return [
    toggle('snlistEnable', '序列号', {
      tip: '使用序列号作为商品的唯一性标识，特别适用于数码电子行业，实现通过序列号管理可以完成商品在采购、库存、销售等各个环节的追溯。',
    }),
    toggle('goodsBatchEnable', '批次管理', {
      tip: '设置启用后,可以实现采购、销售、库存等各环节的批次跟踪。开关开启后,需要到使用该功能的商品信息页面进行独立功能设置。',
      after,
    }),
    ...(edited.goodsBatchEnable ? batchNumberRows(page) : []),
    edited.goodsBatchEnable &&
      toggle('defaultEarliestBatchForOrder', '开单时默认最早批次', {
        tip: '开启后在开销售单时，选中批次商品后会默认选中商品在开单仓库中生产日期最早且有批次库存的批次进行本次销售。',
      }),
  ]
}
