/*
 * Declares, as plain data, the settings that a company can change, in sections, groups and items.
 * Small helpers build the items and link a dependent one to its parent by key, and `group` works
 * out from its first item how the group is shown. The order of items in a group therefore matters,
 * not just for display. Nothing here reads or stores a company's values.
 */
import type {
  ConfigGroup,
  ConfigSection,
  ConfigTreeItem,
} from '@/foundation/session/industry/configTree'

/**
 * A switch is off unless the third argument is 1. Its value is the number 0 or 1 although the
 * value type says boolean: `showGoodsSn` starts at 1, while `goodsSngennerator.enable` starts at
 * 0.
 */
function toggle(configKey: string, configName: string, defaultValue: 0 | 1 = 0): ConfigTreeItem {
  return { configKey, configName, valueType: 'boolean', defaultValue }
}

/**
 * Without a third argument the default stays undefined, and JSON leaves the field out. The two
 * stock warning limits use this to say that no number is assumed.
 */
function figure(configKey: string, configName: string, defaultValue?: number): ConfigTreeItem {
  return { configKey, configName, valueType: 'number', defaultValue }
}

/**
 * Returns a copy that names its parent by `configKey`. The type accepts any string here, so a
 * renamed key has to be changed in its children by hand. Links can form a chain: the prefix hangs
 * under `goodsSngennerator.enable`, which itself hangs under `showGoodsSn`.
 */
const under = (parentResource: string, item: ConfigTreeItem) => ({ ...item, parentResource })

/** A group that is led by a switch shows whether that is on. */
function group(
  groupName: string,
  groupDescription: string,
  ...configs: ConfigTreeItem[]
): ConfigGroup {
  // Type 1 needs a switch in first place; a number, a checklist or an empty group gives 2. So 商品货号
  // gets 1 and 开单限制 gets 2. 开单方式 also begins with a switch, but its two switches are independent
  // and neither leads the group, so it overrides the result with 2.
  return { groupName, groupDescription, type: configs[0]?.valueType === 'boolean' ? 1 : 2, configs }
}

/** The settings that depend on a company's trade. Each default is the one that the app assumes. */
export const INDUSTRY_TREE: ConfigSection[] = [
  {
    name: '商品',
    configGroups: [
      group(
        '商品货号',
        '自动生成的货号由前缀和指定位数的数字组成。',
        toggle('showGoodsSn', '使用货号', 1),
        under('showGoodsSn', toggle('goodsSngennerator.enable', '自动生成货号')),
        under('goodsSngennerator.enable', {
          configKey: 'goodsSngennerator.prefix',
          configName: '货号前缀',
          valueType: 'string',
        }),
        under('goodsSngennerator.enable', figure('goodsSngennerator.length', '数字长度', 5)),
      ),
      group(
        '单位数量',
        '限制一个商品最多可以设置几个单位。',
        toggle('unitNumberLimitObjEnable', '限制单位数量'),
        under(
          'unitNumberLimitObjEnable',
          figure('unitNumberLimitObjConfigValue', '最多单位数', 30),
        ),
      ),
      group(
        '条码库',
        '默认情况下，扫到系统中没有的条码时会到公共条码库查找商品资料。',
        toggle('isShowBarcodeInfoImportPopup', '不查询公共条码库'),
      ),
    ],
  },
  {
    name: '销售',
    configGroups: [
      {
        ...group(
          '开单方式',
          '零售收银界面适合在柜台扫码收款。',
          toggle('showRetailInterface', '使用零售收银界面'),
          toggle('showPacketNumber', '显示件数'),
        ),
        type: 2,
      },
      group('默认客户', '新增销售单时先选好的客户。', {
        configKey: 'salesDefaultCustomer',
        configName: '销售单默认客户',
        valueType: 'checklist',
        defaultValue: 'unnamedClient',
        checkListItems: [
          { value: 'unnamedClient', text: '匿名客户' },
          { value: 'nullClient', text: '不选择客户' },
          { value: 'lastClient', text: '上次开单客户' },
          { value: 'firstClient', text: '客户列表第一位' },
        ],
      }),
      group(
        '开单限制',
        '对所有单据生效。',
        figure('orderLimitNum', '每单最多商品行数', 500),
        figure('editOrderTimeEarlerLimit', '业务日期最多提前(天)', 365),
      ),
      group(
        '超退提示',
        '退货数大于有效期内的销售数时提示。',
        toggle('overReturnTipAvailable', '超退提示'),
        under('overReturnTipAvailable', figure('returnGoodValidDay', '退货有效期(天)', 30)),
      ),
      group(
        '积分与优惠券',
        '开启后，一张销售单只能使用其中一种。',
        toggle('notUsePointsWithCoupons', '积分与优惠券不同时使用'),
      ),
      group(
        '提货时间',
        '在销售单上记下客户来提货的时间。',
        toggle('isShowPickUpTime', '显示提货时间'),
      ),
      group(
        '定制开单',
        '按尺寸和工艺开单，仅限家居家纺行业。',
        toggle('freestyleCustomizedOrdering', '定制开单'),
      ),
      group(
        '销售历史',
        '默认情况下，销售历史会停在上次查看的页签。',
        toggle('isDisabledSaleListTabState', '总是打开第一个页签'),
      ),
      group(
        '交接班',
        '收银员交班、司机回车时核对款项。',
        toggle('shiftAndTrainAccounting', '交接班与车次对账'),
      ),
    ],
  },
  {
    name: '库存与对账',
    configGroups: [
      group(
        '库存预警',
        '新增商品时默认的预警数量。',
        figure('warnNumberTop', '库存预警上限'),
        figure('warnNumberLow', '库存预警下限'),
      ),
      group(
        '草稿占用批次',
        '草稿单中的批次数量不再提供给其他单据。',
        toggle('isSupportBatchStoreDeductionDraftOrder', '草稿单占用批次库存'),
      ),
      group(
        '拣货',
        '按待发货的销售单拣货。开启出入库功能后不再显示。',
        toggle('pickingWhiteList', '销售单拣货'),
      ),
      group(
        '新版对账单',
        '对账单按公司的打印模板生成。',
        toggle('enableNewReconciliation', '使用新版对账单'),
      ),
    ],
  },
]
