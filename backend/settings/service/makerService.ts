/*
 * Plays the maker's side towards the shop: a section outside the app where somebody answers
 * feedback, sets the storage quota, assigns or withdraws the consultant and carries out a
 * requested deletion. `render` draws one form for each of these, and the form's name matches the
 * function in `actions` that handles it. All state is in the database, so the section and the
 * app's endpoints see the same data.
 */
import { html } from 'hono/html'
import type { Consultant } from '@/foundation/services/adviser/consultant'
import { STORE_PATH } from '../../files/pictures'
import { MEGABYTE, storageOf } from '../../files/storage'
import { type Area, endpoint, type OutsideSection } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { MessageType, sendMessage } from '../messages/messages'
import { deleteAccount, isDeletionPending } from '../reset/deletion'
import { servicePages } from './pages'

const CONSULTANT = {
  counselorName: '沈佳',
  jobWechat: 'tavrel_shenjia',
  jobCellphone: '13800000099',
}
/**
 * In megabytes, like the number typed into the form: 1,048,576 at most, the limit itself included.
 */
const MAX_QUOTA = 1024 ** 2

const consultantOf = (db: Database) => db.get<Consultant>('SELECT * FROM consultant')
/**
 * Rounds to two decimals for display; `Number` then drops trailing zeros, so "1.50" becomes 1.5.
 */
const megabytes = (bytes: number) => Number((bytes / MEGABYTE).toFixed(2))

interface OpenReport {
  id: number
  userId: number
  contact: string
  feedback: string
  pictureUrls: string
}

/**
 * `answer` appends another condition to this text, so it has to end inside its WHERE clause.
 */
const UNANSWERED = 'SELECT * FROM feedback WHERE reply IS NULL'

const serviceDesk = (rooms: Area[]): OutsideSection => ({
  id: 'service',
  title: 'Tavrel客服',
  render({ db, form }) {
    const reports = db.all<OpenReport>(UNANSWERED).map(({ id, contact, feedback, pictureUrls }) => {
      // The column holds a JSON array of addresses. Those that do not begin with `STORE_PATH` are
      // left out of the page.
      const pictures = (JSON.parse(pictureUrls) as string[])
        .filter((url) => url.startsWith(STORE_PATH))
        .map((url) => html`<img src="${url}" alt="反馈图片" height="80" />`)
      const fields = html`<input type="hidden" name="id" value="${id}" />
        <input name="message" aria-label="回复内容" required />`
      return html`<li>
        <small>${contact} 的反馈</small
        >${feedback}<br />${pictures}${form('answer', '回复', fields)}
      </li>`
    })
    const { usedSize, totalSize } = storageOf(db)
    const quota = html`<input
      name="megabytes"
      aria-label="总空间（MB）"
      value="${megabytes(totalSize)}"
    />`
    return html`<ul>
      ${reports}
      <li>
        存储空间已用 ${megabytes(usedSize)} MB。总空间（MB）：${form('quota', '设置空间', quota)}
      </li>
      <li>${form('consultant', consultantOf(db) ? '撤走专属顾问' : '指派专属顾问')}</li>
      ${isDeletionPending(db) && html`<li>这家公司申请了注销。${form('delete', '让72小时过去')}</li>`}
    </ul>`
  },
  actions: {
    // Looks for the report among the unanswered ones only, so sending the same form twice is
    // refused the second time and cannot overwrite the first reply.
    answer({ db, input }) {
      const sql = `${UNANSWERED} AND id = ?`
      const { id, userId } = db.get<OpenReport>(sql, input.number('id')) ?? refuse('已经回复过了')
      const reply = input.text('message') || refuse('请输入回复内容')
      db.update('feedback', id, { reply })
      const message = { name: '您的反馈有了回复', contentText: reply, publicUserName: 'Tavrel客服' }
      // The same reply goes out under two message types, the second already marked as read.
      sendMessage(db, userId, { ...message, msgTypeId: MessageType.system })
      sendMessage(db, userId, { ...message, msgTypeId: MessageType.service, isRead: 1 })
      return '已回复'
    },
    quota({ db, input }) {
      const size = input.requiredNumber('megabytes')
      if (size <= 0 || size > MAX_QUOTA) refuse(`请输入大于0、不超过${MAX_QUOTA}的数`)
      // Fractions of a megabyte are accepted, so the product is rounded up to whole bytes.
      db.run('UPDATE storageQuota SET bytes = ?', Math.ceil(size * MEGABYTE))
      return `总空间已设为 ${size} MB`
    },
    // A toggle: if the delete removed a row, the work is done; if there was none, one is inserted.
    // This keeps the table at one row at most.
    consultant({ db }) {
      if (db.run('DELETE FROM consultant')) return '已撤走专属顾问'
      db.insert('consultant', CONSULTANT)
      return '已指派专属顾问'
    },
    delete({ db }) {
      // Checked again here, because the request may have been withdrawn since the page with the
      // button was drawn.
      if (!isDeletionPending(db)) refuse('注销申请已撤回')
      deleteAccount(db, rooms)
      return '账号已注销，数据已清除。删除数据目录后重新启动，可以得到新的试用店铺。'
    },
  },
})

/** The maker's customer service. `rooms` are those whose data goes with a deleted account. */
export const makerServiceArea = (rooms: Area[]): Area => ({
  schema: `
    -- At most one row.
    CREATE TABLE consultant (counselorName TEXT, jobWechat TEXT, jobCellphone TEXT);`,
  // The consultant is there from the start, so the first use of the toggle withdraws.
  furnish: (db) => void db.insert('consultant', CONSULTANT),
  endpoints: [
    endpoint('/crmf/tzUser/zel/getMyCounselorInfo.ac', ({ db }) => ok(consultantOf(db) ?? {})),
    ...servicePages,
  ],
  outside: [serviceDesk(rooms)],
})
