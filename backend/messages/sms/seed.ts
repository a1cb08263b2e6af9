/*
 * Fills the SMS tables of a company. One function writes what needs no account: a row for each
 * category with its templates, the templates sent by hand, the configs and the invitation row. The
 * other adds the account and switches the sale category on. That switch is an UPDATE on a category
 * row, so it finds nothing to change unless the categories were written first.
 */
import type { Database } from '../../frame/database'
import { companyOf } from '../../session/company'
import { SMS_CATEGORIES } from './document'
import { OCCASIONS } from './schema'

/** By this id the app knows that the daily report is free. */
const FREE_REPORT_TEMPLATE = 518

/** Of each category the first template is the one in use. */
const SYSTEM_TEMPLATES: Record<string, [name: string, content: string][]> = {
  下单提醒: [['下单通知', '您好<客户名称>，您的订单<单据编号>已收到，我们会尽快为您发货。']],
  自提提醒: [['自提通知', '您好<客户名称>，您的商品已备好，欢迎来店自提。']],
  销售单: [
    [
      '购买通知',
      '尊敬的<客户名称>，您在<公司名称>购买的商品共<单据金额>元，单号<单据编号>，感谢惠顾！',
    ],
    ['简短感谢', '<客户名称>您好，感谢您的惠顾，欢迎再来！'],
  ],
  销售退货单: [['退货通知', '尊敬的<客户名称>，您的退货单<单据编号>已处理，金额<单据金额>元。']],
  撤销销售单: [['撤单通知', '尊敬的<客户名称>，您的销售单<单据编号>已撤销，如有疑问请联系我们。']],
  采购日报: [['采购日报', '尊敬的<客户名称>，您今天在<公司名称>的采购明细已生成，请留意核对。']],
  新增客户: [['欢迎新客户', '<客户名称>您好，欢迎您成为<公司名称>的客户！']],
  新品发布: [['新品到店', '<客户名称>您好，<公司名称>新品已到店，欢迎选购！']],
  节日活动: [['节日问候', '<客户名称>您好，节日期间全场优惠，欢迎光临<公司名称>！']],
  优惠促销: [
    ['限时优惠', '<客户名称>您好，<公司名称>限时优惠进行中，数量有限，先到先得！'],
    ['清仓特卖', '<公司名称>清仓特卖，低至五折，欢迎<客户名称>前来选购。'],
  ],
  周年庆: [['店庆邀请', '<公司名称>周年庆，诚邀<客户名称>到店领取好礼！']],
  会员放送: [['会员福利', '<客户名称>您好，您的会员专属福利已到账，欢迎来店使用。']],
  积分消费: [['积分提醒', '<客户名称>您好，您的积分可以抵扣现金，欢迎来店使用。']],
}

/** Sent by hand. Those with "${…}" are filled by the screen that sends them. */
const HAND_TEMPLATES = [
  ['到货通知', '您好，您关注的商品已经到货，欢迎选购！'],
  ['放假通知', '您好，本店春节期间照常营业，欢迎光临！'],
  [
    'Brindle指定客户优惠券发送',
    '${discountRule}优惠券已放入您的账户，点击查看 ${shopUrl}，欢迎使用！',
  ],
  ['Brindle优惠券发送', '送您优惠券：${discountRule}，有效期${endDay}，点击领取 ${shopUrl}'],
]

/**
 * The placeholders stand in single quotes, so `${name}` is stored as those very characters and not
 * filled in here. Entries with the same `type`, such as the two for `logisticsWarn`, become
 * separate rows.
 */
const CONFIGS = [
  {
    category: '订单',
    type: 'logisticsWarn',
    name: '物流提醒',
    state: 0,
    templateContent: '尊敬的${name}，您的商品已由${expName}发出，运单号${expNo}，请留意查收。',
  },
  {
    category: '订单',
    type: 'logisticsWarn',
    name: '物流提醒',
    state: 0,
    templateContent: '${name}您好，${expName}单号${expNo}已发货。',
  },
  {
    category: '订单',
    type: 'outStoreTips',
    name: '出库提醒',
    state: 1,
    templateContent: '尊敬的${name}，您在${company}购买的商品已出库，请留意查收。',
  },
  {
    category: '客户',
    type: 'birthday',
    name: '生日祝福',
    state: 0,
    templateContent: '${name}您好，${company}祝您生日快乐！',
  },
]

/** What the service gives to every company. */
export function furnishSms(db: Database): void {
  // Templates go in before their category, because the category row stores the id of its first
  // template.
  for (const { id: categoryId, moduleId, name } of SMS_CATEGORIES) {
    // Destructuring keeps the first id only, yet `map` still inserts every template of the
    // category. A name without an entry in `SYSTEM_TEMPLATES` gives an empty list, hence no
    // `templateId`, and such a category sends nothing by itself.
    const [templateId] = (SYSTEM_TEMPLATES[name] ?? []).map(([templateName, content]) =>
      db.insert('smsTemplates', {
        categoryId,
        moduleId,
        content,
        templateId: name === '采购日报' ? FREE_REPORT_TEMPLATE : undefined,
        name: templateName,
        isSystem: 1,
      }),
    )
    db.insert('smsCategories', { categoryId, moduleId, templateId })
  }
  for (const [name = '', content = ''] of HAND_TEMPLATES) {
    db.insert('smsTemplates', { name, content, isSystem: 1 })
  }
  for (const config of CONFIGS) db.insert('smsConfigs', config)
  db.insert('smsInvitation', { isInvited: 0 })
}

/** The company has an account, and thanks its clients after a sale. */
export function seedSms(db: Database): void {
  // Unsuitable characters go before the cut, so the 8 count only what is kept: "A-1 店" becomes
  // "A1店". Should nothing remain, `signatureOf` falls back to the full company name.
  db.insert('smsAccount', {
    signName: companyOf(db)
      .comName.replace(/[^A-Za-z\d\u4e00-\u9fa5]/g, '')
      .slice(0, 8),
    alertRemainTimes: 20,
    emergencyMobile: '13800000001',
    remainTimes: 100,
  })
  // Stored as JSON text, since `readCondition` parses it. Without a `sendTime` in it, a message is
  // due at once.
  const condition = JSON.stringify({ clientItems: 'all' })
  db.run(
    'UPDATE smsCategories SET isOpen = 1, sendCondition = ? WHERE categoryId = ?',
    condition,
    OCCASIONS.sale,
  )
  // The samples were booked before the shop had an account.
  db.run('DELETE FROM smartSmsEvents')
}
