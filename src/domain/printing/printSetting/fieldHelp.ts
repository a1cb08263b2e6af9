/** What the fields do whose names cannot say it. */
export const FIELD_HELP: Partial<Record<string, string>> = {
  unitConvert:
    '1、显示换算结果，默认换算为辅单位，如主单位为个，主辅单位关系为1箱=10包=100个；若开单为111个，则换算后显示为：1箱1包1个。2、若需要换算为主单位，则需要同时勾选“换算为主单位”。',
  unitConvertToMainUnit:
    '1、需要与“单位换算”同时勾选才生效，单独勾选不生效。2、勾选后，单位换算将换算为主单位，如主单位为个，主辅单位关系为1箱=10包=100个；若开单为1箱，则换算后显示为：100个。',
  isNeedSpecInfoToNewLine:
    '勾选此项后，若未勾选规格信息单独一列，则打印时在商品列中规格信息会换行显示。',
  mainUnit: '勾选后，在打印时显示为商品主单位的名称。',
  mainUnitPrice: '勾选后，在打印时显示为商品主单位的销售价。',
  unitConvertToMainUnitShowTotal:
    '1、勾选“单位换算合计”后，在打印时会针对“单位换算”列的数值进行合计计算; 2、若同时勾选“换算为主单位”，则按主单位针对“单位换算”进行合计统计; 3、若未勾选“换算为主单位”，则按辅助单位针对“单位换算”进行合计统计。',
  totalQuantityUnitConvert: '勾选后，针对数量的合计，按照单位换算合计处理，效果同“单位换算合计”。',
  unitInSingleColumn:
    '勾选后，在APP端打印单据时，数量、单位作为两个单独的列显示，不再合并在一列；此时单位列显示在数量列之后。',
}
