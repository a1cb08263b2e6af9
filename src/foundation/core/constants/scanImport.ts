/** What becomes of a scanned row: the values of its `importType`. */
export const ScanImportGoodsStatus = {
  add: { val: 1, text: '新增商品' },
  not: { val: 2, text: '不导入' },
  association: { val: 3, text: '关联系统商品' },
  enable: { val: 4, text: '启用(下游)商品' },
} as const
