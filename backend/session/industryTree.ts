import type { ConfigSection, ConfigTreeItem } from '@/foundation/session/industry/configTree'

function toggle(configKey: string, configName: string, defaultValue: 0 | 1): ConfigTreeItem {
  return { configKey, configName, valueType: 'boolean', defaultValue }
}

/** The settings that depend on a company's trade. */
export const INDUSTRY_TREE: ConfigSection[] = [
  {
    name: '商品',
    configGroups: [
      {
        groupName: '商品货号',
        type: 1,
        configs: [
          toggle('showGoodsSn', '使用货号', 1),
          {
            ...toggle('goodsSngennerator.enable', '自动生成货号', 0),
            parentResource: 'showGoodsSn',
          },
          {
            configKey: 'goodsSngennerator.prefix',
            configName: '货号前缀',
            valueType: 'string',
            parentResource: 'goodsSngennerator.enable',
          },
        ],
      },
    ],
  },
  {
    name: '销售',
    configGroups: [
      {
        groupName: '开单方式',
        type: 2,
        configs: [
          toggle('showRetailInterface', '使用零售收银界面', 0),
          toggle('showPacketNumber', '显示件数', 0),
        ],
      },
      {
        groupName: '交接班',
        type: 1,
        configs: [toggle('shiftAndTrainAccounting', '交接班与车次对账', 0)],
      },
    ],
  },
]
