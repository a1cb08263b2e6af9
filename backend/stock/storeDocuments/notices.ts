import { endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { sendSms } from '../../frame/sms'
import { companyOf } from '../../session/company'

const TEMPLATE = {
  type: 'outStoreTips',
  state: 1,
  templateContent: '尊敬的${name}，您在${company}购买的商品已出库，请留意查收。',
}

interface SmsRequest {
  type?: string
  targetName?: string
  cellphone?: string
}

/** Telling a client that her goods have left. */
export const noticeEndpoints = [
  endpoint('/push/mss/sms/zel/getSmConfigList.ac', () => ok([TEMPLATE])),

  endpoint('/push/mss/sms/zel/sendSms.ac', 'storeOutOrderView', ({ db, input }) => {
    const shape = { type: 'text', targetName: 'text', cellphone: 'text' } as const
    const { type, targetName, cellphone } = input.json<SmsRequest>(shape, 'paramJson')
    if (type !== TEMPLATE.type) refuse('短信模板不存在')
    const text = TEMPLATE.templateContent.replace(/\$\{(\w+)\}/g, (_, name) =>
      name === 'name' ? targetName || '客户' : companyOf(db).comName,
    )
    sendSms(db, cellphone ?? '', text)
    return ok()
  }),

  endpoint('/push/wechat/zel/componentPushEventConfig/config/isOpenPushByEvent.ac', () =>
    ok({ subscribe: false, openPushEvent: false }),
  ),
]
