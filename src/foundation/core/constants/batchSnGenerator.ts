/** How batch numbers are made. `label` is the value of the setting `batchSnGenerator.enable`. */
export const BatchSnGeneratorEnable = {
  batchSnGeneratorStop: {
    label: 0,
    name: '停用',
    mainTipsMessage: '设置启用后,可按设置规则自动生成批次号',
  },
  productionDate: {
    label: 1,
    name: '按生产日期生成',
    mainTipsMessage: '设置启用后,在采购单中新增批次时,输入生产日期后,会按照生产日期生成批次号',
  },
  customFormat: {
    label: 2,
    name: '按自定义格式生成',
    mainTipsMessage: '设置启用后,在采购单中选择商品后,会按照自定义格式生成批次号。示例: ',
  },
} as const
