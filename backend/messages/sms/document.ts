/*
 * Builds the fixed document that describes the SMS service: its modules, categories, variables and
 * warnings about words. MODULES is the source for two uses. The document splits it into a list of
 * modules and a parallel list of categories, and SMS_CATEGORIES flattens it into rows that carry
 * their module id. The document is built once on loading, and each request gets the same object.
 */
import type { SmsCategory, SmsDocument } from '@/features/messages/sms/types'
import { openEndpoint } from '../../frame/area'
import { OCCASIONS } from './schema'

/**
 * The three numbers are places in typeList of the document, counted from 1: client, order, goods.
 * Reordering that list means changing them too.
 */
const CLIENT_TAB = 1
const ORDER_TAB = 2
const GOODS_TAB = 3

/**
 * The brackets are written as entities, so 客户名称 becomes 客户名称&lt;客户名称&gt; and shows as 客户名称<客户名称>
 * once rendered as HTML.
 */
const variable = (name: string, type: number) => ({ name: `${name}&lt;${name}&gt;`, type })

/**
 * The fields in more come last and replace the defaults whole: a given sources list is not merged
 * with the usual two tabs. The isOpen here belongs to the document; what a company has switched on
 * stands in the smsCategories table.
 */
const category = (id: number, name: string, dsc: string, more: Partial<SmsCategory> = {}) => ({
  id,
  name,
  dsc,
  isOpen: true,
  sources: [CLIENT_TAB, ORDER_TAB],
  ...more,
})

const campaign = (id: number, name: string, dsc: string) =>
  category(id, name, dsc, { sources: [CLIENT_TAB, GOODS_TAB] })

/** The modules and their categories. The last module is for campaigns. */
const MODULES = [
  {
    module: { id: 1, name: '微商城订单', isOpen: true },
    groups: [
      [
        category(11, '下单提醒', '买家在微商城下单后，给买家发送短信。'),
        category(12, '自提提醒', '商品可以自提时，给买家发送短信。', { isOpen: false }),
      ],
    ],
  },
  {
    module: { id: 2, name: '线下单据', isOpen: true },
    groups: [
      [
        category(OCCASIONS.sale, '销售单', '销售开单后，给客户发送购买明细短信。', {
          remark: '草稿单不发送，收银完成后发送。',
        }),
        category(OCCASIONS.saleReturn, '销售退货单', '销售退货后，给客户发送退货短信。'),
        category(OCCASIONS.saleRevoked, '撤销销售单', '销售单撤销后，给客户发送撤单短信。'),
      ],
      [
        category(35, '采购日报', '每天汇总客户当日的采购情况，发送给客户。', {
          remark: '当日没有采购的客户不发送。',
        }),
      ],
    ],
  },
  {
    module: { id: 3, name: '客户关怀', isOpen: true },
    groups: [
      [
        category(OCCASIONS.newClient, '新增客户', '新增客户后，给客户发送欢迎短信。', {
          sources: [CLIENT_TAB],
        }),
      ],
    ],
  },
  {
    module: { id: 4, name: '活动营销', isOpen: true },
    groups: [
      [
        campaign(1, '新品发布', '新品上架时，邀请客户来看看。'),
        campaign(2, '节日活动', '节日前后，把活动告诉客户。'),
        campaign(3, '优惠促销', '打折、秒杀等促销开始时，通知客户。'),
        campaign(4, '周年庆', '店庆时，邀请老客户回来。'),
        campaign(5, '会员放送', '给会员的专属福利。'),
        campaign(6, '积分消费', '提醒客户使用积分。'),
      ],
    ],
  },
]

/** Every category with the module to which it belongs. */
export const SMS_CATEGORIES = MODULES.flatMap(({ module, groups }) =>
  groups.flat().map(({ id, name }) => ({ id, name, moduleId: module.id })),
)

const document: SmsDocument = {
  keyWords: { sign: ['银行', '中国移动', '公安'], smsModule: ['银行', '公安', '贷款', '发票'] },
  alert: {
    sensitiveWords: '短信中不能出现贷款、发票、彩票等敏感词，否则运营商会拦截。',
    varDes: '变量在发送时自动替换为每位客户自己的内容，例如客户名称。',
  },
  module: {
    smsModalList: MODULES.map(({ module }) => module),
    smsCategoryList: MODULES.map(({ groups }) => groups.map((lists) => ({ lists }))),
  },
  variate: {
    typeList: [{ name: '客户' }, { name: '单据' }, { name: '商品' }],
    nameList: [
      variable('客户名称', CLIENT_TAB),
      variable('公司名称', CLIENT_TAB),
      variable('单据编号', ORDER_TAB),
      variable('单据金额', ORDER_TAB),
      {
        name: '商品短链接&lt;商品Brindle详情页短链接（货号）：xxx&gt;',
        type: GOODS_TAB,
      },
    ],
  },
}

export const documentEndpoint = openEndpoint(
  '/cdn/res/business/download/zel/smsConfig/smsConfigZel2_5_8.json',
  () => document,
)
