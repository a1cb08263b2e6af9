/*
 * Holds made-up papers and turns each into the result that recognition would hand over. Small
 * builders produce a row twice over, as fields by meaning and as cells in printed order, and
 * resultOf flattens the cells into numbered entries beside the fields. Goods taken from the fixed
 * seed can be matched to stored ones; the others are there to be created.
 */
import type { RecognisedRow } from '@/features/aiImport/types'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { SUPPLIERS } from '../suppliers/seed'

/**
 * Quantity and price must be present but may be text, because a figure that is hard to read is
 * kept as printed, such as “约5”. The other fields may be missing.
 */
type ReadFields = Partial<Omit<RecognisedRow, 'quantity' | 'price'>> &
  Record<'quantity' | 'price', number | string>

interface Paper {
  title: string
  /** What can be tried with it. */
  note: string
  /** Of the printed table; none where nothing but the rows was read. */
  labels?: string[]
  /**
   * Cells belong to the labels by position alone, so both must keep the same order.
   */
  rows: { fields: ReadFields; cells?: (string | number)[] }[]
  /** Printed outside the table. */
  outside?: Record<string, string>
}

const { chips, water, unused: kite, tissue, shirt } = GOODS

/** A spec value that both colours and sizes have. */
export const SHARED_VALUE = '混装'

const LABELS = ['货号', '品名', '规格', '单位', '数量', '单价']

/**
 * The cells follow the order of LABELS. A missing text becomes '' so that later cells do not slide
 * into the wrong column: without a goods number the name is still the second cell.
 */
function printed(fields: ReadFields) {
  const { goodsSn = '', goodsName = '', propertyName = '', unitName = '', quantity, price } = fields
  return { fields, cells: [goodsSn, goodsName, propertyName, unitName, quantity, price] }
}

const known = (goods: typeof chips, quantity: number | string, price: number) =>
  printed({
    goodsSn: goods.goodsSn,
    goodsName: goods.name,
    unitName: goods.unit,
    quantity,
    price,
  })

/**
 * Gives no goods number, so these rows can be told apart only by name and spec values.
 */
const shirtOf = (propertyName: string, quantity: number) =>
  printed({ goodsName: shirt.name, propertyName, unitName: shirt.unit, quantity, price: 31 })

/**
 * A paper with a seventh label needs rows that write out their own cells, since printed yields
 * six; a row left at six simply has no value for the last column. The paper without labels has no
 * cells either, so its result holds fields only.
 */
export const PAPERS: Paper[] = [
  {
    title: '已有商品',
    note: '一个整箱，一个没有货号，一个数量看不清',
    labels: LABELS,
    rows: [
      known(chips, 40, 4),
      printed({
        goodsSn: water.goodsSn,
        goodsName: water.name,
        unitName: water.box.unit,
        quantity: 12,
        price: 26,
      }),
      printed({ goodsName: kite.name, unitName: kite.unit, quantity: 5, price: 8.5 }),
      known(tissue, '约5', 12),
    ],
  },
  {
    title: '新商品',
    note: '其中一个的单位和品牌还没有建过',
    labels: [...LABELS, '品牌'],
    rows: [
      { ...printed({ goodsName: '竹编收纳篮', unitName: '个', quantity: 10, price: 12.5 }) },
      {
        ...printed({ goodsName: '晨雾 手工线香', unitName: '扎', quantity: 30, price: 6.8 }),
        cells: ['', '晨雾 手工线香', '', '扎', 30, 6.8, '晨雾'],
      },
    ],
  },
  {
    title: '多规格商品',
    note: `“${SHARED_VALUE}”既是颜色，也是尺码`,
    labels: LABELS,
    rows: [
      shirtOf('红色/M', 6),
      shirtOf('蓝色/L', 4),
      printed({
        goodsName: '亚麻衬衫',
        propertyName: '白色/M',
        unitName: '件',
        quantity: 3,
        price: 45,
      }),
      printed({
        goodsName: '亚麻衬衫',
        propertyName: `${SHARED_VALUE}/L`,
        unitName: '件',
        quantity: 2,
        price: 45,
      }),
    ],
  },
  {
    title: '多项合在一栏',
    note: '品名、品牌、颜色、尺码和条码印在一栏，另有供应商和备注',
    labels: ['商品信息', '单位', '数量', '单价'],
    outside: { 供货单位: SUPPLIERS.regular.supplierName, 备注: '周五前送到后门' },
    rows: [
      ['棉麻围裙 | 棉语 | 红色/M | 6921000000014', 8],
      ['棉麻围裙 | 棉语 | 蓝色/M | 6921000000021', 5],
      ['厨房隔热手套 | 暖灶 | 灰色/L | 6921000000038', 12],
    ].map(([text = '', quantity = 0]) => ({
      fields: { goodsName: String(text), unitName: '件', quantity, price: 18 },
      cells: [text, '件', quantity, 18],
    })),
  },
  {
    title: '含退货',
    note: '同一商品进 6 退 2',
    labels: LABELS,
    rows: [known(tissue, 6, 12.5), known(tissue, -2, 12.5)],
  },
  {
    title: '没有列名',
    note: '不能设置识别规则',
    rows: [{ fields: { goodsName: chips.name, unitName: chips.unit, quantity: 3, price: 4 } }],
  },
]

/**
 * Spread before the fields that were read, so that each of these texts is present, if only empty.
 */
const EMPTY = { goodsName: '', goodsSn: '', propertyName: '', barCode: '', unitName: '' }

/**
 * Counts from 1 and turns numbers into text: the name 'value' with the texts 'A' and 40 gives
 * value_1 'A' and value_2 '40'.
 */
const numbered = (name: string, texts: readonly (string | number)[]) =>
  texts.map((text, index) => [`${name}_${index + 1}`, String(text)])

/** What the page hands over. Only the first row carries labels, and what stands outside the table. */
export function resultOf({ rows, labels = [], outside = {} }: Paper) {
  const goodsList = rows.map(({ fields }) => ({ ...EMPTY, ...fields }))
  // A label and its cells meet by number. On the first paper key_5 is 数量, so value_5 holds the
  // quantity in each of its rows, '40' for the chips.
  const replyGoodsList = rows.map(({ cells = [] }, place) => ({
    ...goodsList[place],
    ...Object.fromEntries([
      ...(place === 0 ? numbered('key', labels) : []),
      ...numbered('value', cells),
      ...(place === 0 ? numbered('orderKey', Object.keys(outside)) : []),
      ...(place === 0 ? numbered('orderValue', Object.values(outside)) : []),
    ]),
  }))
  return { replyGoodsList, goodsList }
}
