/*
 * Binds a supplier to the company account that it has itself, and gives out the link that invites
 * a supplier to register. Only the company in OTHER_COMPANY can be bound, recognised by its phone
 * number. A supplier has at most one binding, kept in supplierChains and removed along with the
 * supplier.
 */
import { readSupplier } from '../books/suppliers'
import { type Area, endpoint, openEndpoint } from '../frame/area'
import { passesPictureCode } from '../frame/pictureCode'
import { ok, refuse } from '../frame/replies'
import { renderHelpPage } from '../session/helpPages'
import { SUPPLIERS } from './seed'

/** The one other company that uses the app, and the number that it is registered with. */
export const OTHER_COMPANY = {
  cid: 20002,
  companyName: '杭州联丰商贸有限公司',
  cellphone: SUPPLIERS.regular.cellphone,
}

interface Binding {
  supplierId: number
  supplierCellphone: string
}

/**
 * Used both for the link that is handed out and for the page that answers it, so the two cannot
 * drift apart.
 */
const INVITATION_PATH = '/share/invitation'

/** The links between the shop's suppliers and their own companies. */
export const chainArea: Area = {
  schema: `
    CREATE TABLE supplierChains (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      supplierId INTEGER NOT NULL UNIQUE REFERENCES suppliers ON DELETE CASCADE,
      supplierCid INTEGER NOT NULL,
      supplierCellphone TEXT NOT NULL
    );
  `,
  endpoints: [
    endpoint('/admin/inner/supplierChain/getSupplierChain.ac', 'purchase', ({ db, input }) => {
      const sql =
        'SELECT id, supplierCid, supplierCellphone FROM supplierChains WHERE supplierId = ?'
      const chain = db.get<object>(sql, input.requiredNumber('supplierId'))
      // A supplier without a binding gets an empty object, not an error. The company's name is not
      // stored in the table but added here.
      return ok(chain ? { ...chain, companyName: OTHER_COMPANY.companyName } : {})
    }),

    endpoint('/admin/inner/supplierChain/saveSupplierChain.ac', 'purchase', ({ db, input }) => {
      const sent = input.json<Binding>({ supplierId: 'number', supplierCellphone: 'text' })
      // Comes before the phone number is compared, so nobody learns whether a number fits without
      // solving the picture first.
      if (!passesPictureCode(db, input.text('captcha'))) refuse('图片验证码不正确')
      const { id } = readSupplier(db, sent.supplierId)
      const { cid, cellphone } = OTHER_COMPANY
      if (sent.supplierCellphone !== cellphone) refuse('绑定的手机号错误！')
      // supplierId is unique, so the old binding must go before a new one is inserted. Binding
      // again therefore gives the supplier a new chain id.
      db.run('DELETE FROM supplierChains WHERE supplierId = ?', id)
      db.insert('supplierChains', {
        supplierId: id,
        supplierCid: cid,
        supplierCellphone: cellphone,
      })
      return ok(undefined, '绑定成功')
    }),

    endpoint('/admin/inner/supplierChain/deleteSupplierChain.ac', 'purchase', ({ db, input }) => {
      // Takes the id of the binding, not of the supplier. If there is no such row, nothing is
      // deleted and the reply is still ok.
      db.run('DELETE FROM supplierChains WHERE id = ?', input.requiredNumber('chainId'))
      return ok()
    }),

    endpoint('/admin/share/getInviteUrl.ac', ({ origin, user }) => ({
      ...ok(),
      backUrl: `${origin}${INVITATION_PATH}?inviter=${user.id}`,
    })),

    openEndpoint(INVITATION_PATH, () =>
      renderHelpPage({
        title: '邀请注册',
        introduction: '链接可以正常打开。',
        sections: { 邀请注册: ['正式环境中，供应商在这里下载并注册。试用环境不提供该页面。'] },
      }),
    ),
  ],
}
