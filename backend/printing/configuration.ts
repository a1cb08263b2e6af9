import type { CloudResult } from '@/foundation/core/http/replies'
import type { BlePrinterRule } from '@/domain/printing/route/bleRules'
import type { PrintConfigs, PrinterIdentity } from '@/domain/printing/types'
import { endpoint, openEndpoint } from '../frame/area'
import { dmsDocument } from '../frame/published'

const fieldsOf = (names: Record<string, string>) =>
  Object.entries(names).map(([name, cnName]) => ({ name, cnName }))

const saleFields = (due: string, paid: string, open: string) =>
  fieldsOf({
    ordersSn: '单号',
    businessTime: '日期',
    clientName: '客户',
    contactNumber: '客户电话',
    salerName: '业务员',
    handlerName: '开单人',
    depotName: '仓库',
    goodsSn: '货号',
    goodsName: '商品名称',
    goodsSpec: '规格',
    barCode: '条码',
    quantity: '数量',
    unit: '单位',
    price: '原价',
    discount: '折扣',
    truePrice: '折后价',
    trueAmount: '金额',
    batchSn: '批次',
    serialNo: '序列号',
    goodsRemark: '商品备注',
    totalQuantity: '合计数量',
    totalAmount: '商品金额',
    promotion: '优惠',
    otherCost: '其他费用',
    wipeZero: '抹零',
    trueTotalAmount: due,
    totalAmountCN: '大写金额',
    alreadyPaid: paid,
    accountName: '结算账户',
    thisDebt: open,
    lastDebt: '上次欠款',
    accumulateDebt: '累计欠款',
    clientScore: '客户积分',
    remark: '单据备注',
    printTime: '打印时间',
    isNeedSpecInfoToNewLine: '规格信息换行显示',
    unitInSingleColumn: '单位单独一列',
    mainUnit: '主单位',
    mainUnitPrice: '主单位售价',
    unitConvert: '单位换算',
    unitConvertToMainUnit: '换算为主单位',
    unitConvertToMainUnitShowTotal: '单位换算合计',
    totalQuantityUnitConvert: '数量合计按单位换算',
  })

const receiptFields = fieldsOf({
  businessSn: '单号',
  businessTime: '日期',
  clientName: '客户',
  handlerName: '经手人',
  accountName: '结算账户',
  accountItem: '账目类型',
  receiptOrders: '核销单据',
  realAmount: '收款金额',
  totalAmountCN: '大写金额',
  discountAmount: '优惠/赠送金额',
  accumulateDebt: '当前欠款',
  remark: '单据备注',
  printTime: '打印时间',
})

/** Sales are laid out by the app and returns by the server, so that both ways can be tried. */
const PRINT_CONFIGS: PrintConfigs = {
  'mobilePrintTemplate.ConfigList': [
    { typeId: 1, name: '销售单', printMode: 0 },
    { typeId: 2, name: '销售退货单', printMode: 1 },
    { typeId: 7, name: '客户对账单', printMode: 1 },
    { typeId: 21, name: '收款单', printMode: 0 },
  ],
  'mobilePrintTemplate.1': saleFields('应收金额', '实收金额', '本单欠款'),
  'mobilePrintTemplate.2': saleFields('应退金额', '实退金额', '本单未退'),
  'mobilePrintTemplate.7': fieldsOf({
    contactNumber: '客户电话',
    businessTime: '日期',
    ordersSn: '单号',
    printTime: '打印时间',
  }),
  'mobilePrintTemplate.21': receiptFields,
}

const BLE_PRINTERS: BlePrinterRule[] = [
  { name: '便携打印机', isShow: true, isUseBle: true, isGetPrintCommandType: true },
]

/** The addresses of the drawn printers start so. */
const OWN_ADDRESSES = '020000'

const FILE = 'printConfigs_v5_25_0.json'

export const configurationEndpoints = [
  openEndpoint(`/cdn/res/business/download/zel/data/${FILE}`, () => PRINT_CONFIGS),
  openEndpoint(`/cvo/download/data/${FILE}`, () => PRINT_CONFIGS),
  ...dmsDocument('blePrinterList', BLE_PRINTERS),

  endpoint(
    '/ths/zel/printer/getExistPrinterByMac.ac',
    ({ input }): CloudResult<PrinterIdentity | null> => ({
      resultCode: 1,
      resultObject: input.text('macAddress').startsWith(OWN_ADDRESSES)
        ? { brand: 'Tavrel', commandType: 'JSON' }
        : null,
    }),
  ),
]
