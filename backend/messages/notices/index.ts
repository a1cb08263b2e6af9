/*
 * Joins the notice tables, endpoints and delivery into one area. Shop activity and saved forms
 * leave rows in the database, and catchUp takes them up, first the automatic notices and then the
 * planned ones that are due. The check endpoints answer questions asked while a notice is being
 * written. The outside section counts the waiting notices and can send them ahead of time.
 */
import { html } from 'hono/html'
import type { StoppedClient, StoppedGoods } from '@/features/messages/notices/types'
import { type Area, endpoint, openEndpoint, type OutsideSection } from '../../frame/area'
import { IN_LIST } from '../../frame/database'
import { ok } from '../../frame/replies'
import { automaticEndpoints, sendAutomatic } from './automatic'
import { recordEndpoints } from './records'
import { noticeSchema, PUSH_STATE } from './schema'
import { goodsOf, sendPlanned } from './sending'

/**
 * Codes for goodsIsOnSale. Goods that are both out of use and off the shop get 2, because isInUse
 * is looked at first.
 */
const STOPPED = 2
const OFF_SHOP = 1

/**
 * Added to the current second on each call, so the sample show starts a day after whatever moment
 * it is asked for.
 */
const DAY_SECONDS = 24 * 3600

/** In seconds, as WeChat tells the times of a live show. */
const liveRooms = () => [
  {
    roomid: 1,
    name: '新品直播间',
    anchor_name: '店主',
    start_time: Math.floor(Date.now() / 1000) + DAY_SECONDS,
  },
]

/**
 * Both stop checks return just the offenders, so an empty list means that nothing asked about was
 * found to be stopped.
 */
const checkEndpoints = [
  endpoint('/admin/inner/client/getClientDtoOffStatus.ac', ({ db, input }) =>
    ok(
      db.all<StoppedClient>(
        `SELECT id AS clientId, clientName FROM clients WHERE id ${IN_LIST} AND status != 1`,
        JSON.stringify(input.list('clientIds').map(Number)),
      ),
    ),
  ),
  endpoint('/admin/inner/goods/getGoodsOffSale.ac', ({ db, input }) =>
    ok(
      goodsOf(db, input.list('goodsSns'))
        .filter(({ isInUse, isInShop }) => !isInUse || !isInShop)
        .map(({ goodsName, spuId, isInUse }): StoppedGoods => ({
          goodsName,
          spuId,
          goodsIsOnSale: isInUse ? OFF_SHOP : STOPPED,
        })),
    ),
  ),
  endpoint('/push/wechat/shop/zsm/getCompanyliveInfo.ac', () => ok({ room_info: liveRooms() })),
  openEndpoint('/cvo/download/data/fansManagementText.json', () => ({
    text: '粉丝没有昵称时，请提醒她给公众号发送“授权”，再点击<b>【授权您的微信昵称和头像】</b>',
  })),
]

/** The clock of the notice service can be put forward. */
const service: OutsideSection = {
  id: 'wechatFan',
  title: '微信：公众号的粉丝',
  render({ db, form }) {
    const plans = db.value<number>(
      'SELECT count(*) FROM notices WHERE pushState = ?',
      PUSH_STATE.planned,
    )
    return html`<p>等待定时发送的通知 ${plans} 条</p>
      ${form('sendNotices', '立即发送全部定时通知')}`
  },
  actions: {
    // The largest safe integer as the limit makes all planned times count as past, so a notice for
    // next week goes out too.
    sendNotices: ({ db }) => `已发送 ${sendPlanned(db, Number.MAX_SAFE_INTEGER)} 条定时通知`,
  },
}

/** The cloud's service that writes to clients and fans through the company's official account. */
export const noticeArea: Area = {
  schema: noticeSchema,
  // The samples were booked before the service looked.
  seed: (db) => void db.run('DELETE FROM noticeEvents'),
  endpoints: [...recordEndpoints, ...automaticEndpoints, ...checkEndpoints],
  // Without a limit sendPlanned takes the present moment, so a notice planned for tomorrow stays
  // planned.
  catchUp(db) {
    sendAutomatic(db)
    sendPlanned(db)
  },
  resets: [{ client: ['notices', 'noticeEvents'] }],
  outside: [service],
}
