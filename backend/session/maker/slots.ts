/*
 * Keeps the offers that the app shows in its slots and tracks who has read them. An offer enters
 * through the samples or the outside form and is stored under its slot's number. When the app asks
 * for a slot, the rows that this user has not read are turned into the shape that the app expects.
 * Reporting an item as read hides it from that user and leaves it for the others.
 */
import { html } from 'hono/html'
import { SLOTS, type SentActivitySite, type SlotName } from '@/foundation/services/slots/types'
import { type Area, endpoint, type OutsideSection } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { artwork, type Shape } from './artwork'
import { ACTIONS_PAGE } from './framedPages'

interface Offer {
  name: string
  note?: string
  /** A state, or the path of one of the maker's pages, which is then framed. */
  leadsTo: string
  /** A popup of words and two buttons, in place of a picture. */
  isText?: boolean
}

/**
 * Slots that are missing here, such as the banners on the sale and client screens, get the low
 * strip.
 */
const SHAPES: Record<number, Shape> = {
  [SLOTS.mainBanner]: 'slide',
  [SLOTS.floatBtn]: 'float',
  [SLOTS.sysPop]: 'popup',
  [SLOTS.advertisingPage]: 'page',
}

/**
 * The defaults come before the spread, so the offer's own fields win. That holds for a field set
 * to undefined as well, so leave a field out to get its default.
 */
export function addOffer(db: Database, slot: SlotName, offer: Offer): number {
  return db.insert('slotItems', {
    site: SLOTS[slot],
    note: '',
    isText: false,
    createTime: Date.now(),
    ...offer,
  })
}

/**
 * Builds the item from up to three parts: the base with its jump, a heading for activity messages,
 * and either words or a picture.
 */
function asSent(
  row: Required<Offer> & { id: number; site: number; createTime: number },
  origin: string,
) {
  const { id, site, name, note, leadsTo, isText } = row
  // The leading slash decides. `/site/help/quickStart.html` becomes type 3, framed with the
  // offer's name as title and its parameters as a JSON string. Anything else is taken as a state
  // and becomes type 4 without parameters.
  const jump = leadsTo.startsWith('/')
    ? {
        jumpType: '3',
        jumpLink: 'eventmenu.commonIFrame',
        jumpParam: JSON.stringify({ title: name, currentUrl: origin + leadsTo }),
      }
    : { jumpType: '4', jumpLink: leadsTo, jumpParam: null }
  // Ids start at 1, so the palettes rotate: id 1 gets 0, id 3 gets 2 and id 4 gets 0 again. An
  // item keeps its colours on each request.
  const picture = artwork(origin, SHAPES[site] ?? 'strip', name, note, (id - 1) % 3)
  const item: SentActivitySite = { id, optActivityPlanId: 100 + id, name, ...jump }
  const words = {
    type: 2,
    text: note,
    leftButton: { name: '打开小程序', jumpType: '5', jumpLink: 'pages/start/index' },
    rightButton: { name: '去看看', ...jump },
  }
  // For other slots this is false, and spreading false adds no fields.
  const heading = site === SLOTS.activityMessage && { bottomTitle: note, startTime: row.createTime }
  // The stored flag may arrive as 0 or 1, which this test handles like a boolean. A text popup
  // gets no picture addresses; otherwise phone and pad share one picture.
  return { ...item, ...heading, ...(isText ? words : { phoneUrl: picture, padUrl: picture }) }
}

/**
 * The keys are the values of the form's select. Both popups go to the same slot and differ only in
 * `isText`.
 */
const PLACES: Record<string, { title: string; slot: SlotName; isText?: true }> = {
  picturePopup: { title: '首页图片弹窗', slot: 'sysPop' },
  textPopup: { title: '首页文字弹窗', slot: 'sysPop', isText: true },
  advertisement: { title: '启动广告', slot: 'advertisingPage' },
  home: { title: '首页横幅', slot: 'mainPageBanner' },
  sale: { title: '销售开单横幅', slot: 'saleBillBanner' },
  clients: { title: '客户列表横幅', slot: 'clientManageBanner' },
}

const campaigns: OutsideSection = {
  id: 'campaigns',
  title: '弹窗与广告',
  render: ({ form }) =>
    html`<small>弹窗在应用下次启动时出现；启动广告先被保存，再下一次启动时出现。</small> ${form(
        'publish',
        '投放',
        html`<select name="place" aria-label="位置">
            ${Object.entries(PLACES).map(
              ([key, { title }]) => html`<option value="${key}">${title}</option>`,
            )}
          </select>
          <input name="name" value="年终盘点季" aria-label="标题" />
          <input name="note" value="三步盘清库存" aria-label="说明" />`,
      )}`,
  actions: {
    // The place and the title are checked before anything is stored, so a refused form leaves no
    // row. The note may be empty.
    publish({ db, input }) {
      const { title, slot, isText } = PLACES[input.text('place')] ?? refuse('请选择位置')
      const name = input.text('name') || refuse('请填写标题')
      addOffer(db, slot, {
        name,
        note: input.text('note'),
        leadsTo: ACTIONS_PAGE,
        isText: !!isText,
      })
      return `已投放${title}`
    },
  },
}

/**
 * The order counts: in an empty table these get the ids 1 to 6, which set both their order within
 * a slot and their colours.
 */
const SAMPLES: [SlotName, Offer][] = [
  [
    'mainBanner',
    {
      name: '三步开始做生意',
      note: '录商品 · 开单 · 看单据',
      leadsTo: '/site/help/quickStart.html',
    },
  ],
  ['mainBanner', { name: '网页也能办事', note: '看看活动页能让应用做什么', leadsTo: ACTIONS_PAGE }],
  ['floatBtn', { name: '活动', leadsTo: ACTIONS_PAGE }],
  [
    'minePageBanner',
    { name: '小票随手打', note: '一分钟连好蓝牙打印机', leadsTo: '/site/help/printerPairing.html' },
  ],
  [
    'messageNotice',
    { name: '收款不漏听', note: '客户付款，手机马上播报', leadsTo: '/site/help/receipt-push.html' },
  ],
  [
    'activityMessage',
    {
      name: '开通扫码收款',
      note: '扫付款码就能收钱，自动入账',
      leadsTo: '/site/help/scanToPay.html',
    },
  ],
]

/** What the maker shows in the app's slots, until each user has read it. */
export const slotsArea: Area = {
  schema: `
    CREATE TABLE slotItems (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      site INTEGER NOT NULL,
      name TEXT NOT NULL,
      note TEXT NOT NULL,
      leadsTo TEXT NOT NULL,
      isText INTEGER NOT NULL,
      createTime INTEGER NOT NULL
    );
    CREATE TABLE slotReads (
      itemId INTEGER NOT NULL REFERENCES slotItems ON DELETE CASCADE,
      userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
      PRIMARY KEY (itemId, userId)
    );`,
  seed: (db) => SAMPLES.forEach(([slot, offer]) => addOffer(db, slot, offer)),
  endpoints: [
    endpoint('/push/zel/optActivitySite/getOptActivitySite.ac', ({ db, input, user, origin }) => {
      // Reads are matched by user, so one member's reading does not hide an item from another.
      // Items come oldest first.
      const sql = `SELECT * FROM slotItems WHERE site = ?
        AND id NOT IN (SELECT itemId FROM slotReads WHERE userId = ?) ORDER BY id`
      const rows = db.all<Parameters<typeof asSent>[0]>(sql, input.requiredNumber('site'), user.id)
      return ok(rows.map((row) => asSent(row, origin)))
    }),
    endpoint(
      '/push/zel/optActivitySiteRead/updateOptActivitySiteRead.ac',
      ({ db, input, user }) => {
        // Selecting from `slotItems` means that an id which does not exist, or belongs to another
        // site, inserts nothing instead of breaking the foreign key. A repeated report meets the
        // primary key and is ignored. User 2 reading item 3 stores the pair (3, 2).
        db.run(
          'INSERT OR IGNORE INTO slotReads SELECT id, ? FROM slotItems WHERE id = ? AND site = ?',
          user.id,
          input.requiredNumber('optActivitySiteId'),
          input.requiredNumber('site'),
        )
        return ok()
      },
    ),
  ],
  outside: [campaigns],
}
