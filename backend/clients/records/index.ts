/*
 * Answers the calls about single client records: reading one, looking for a taken name or number,
 * saving, importing and deleting, and the data for text messages. The work lies elsewhere:
 * `toClient` and `numbersAsSeenBy` shape what is sent, and `storeClient`, `storeScore` and
 * `storeOpeningDebt` check and write what comes in. Any reply here that holds phone numbers has
 * them masked for users who may not see them.
 */
import type { SmsTarget } from '@/features/clients/types'
import { CLIENT_COLUMNS, findClient, readClient, type ClientRow } from '../../books/clients'
import { endpoint } from '../../frame/area'
import { shapeOf } from '../../frame/columns'
import { ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { albumOf } from '../album'
import { readGeneralRule } from './creditPeriods'
import { followsOf } from '../fans'
import { numbersAsSeenBy, toClient } from './read'
import {
  isNameTaken,
  isNumberTaken,
  type SentClient,
  storeClient,
  storeOpeningDebt,
  storeScore,
} from './save'

/**
 * `decodeURIComponent` throws on a broken escape such as a lone percent sign, which becomes a
 * refusal here.
 */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return refuse('查找客户错误')
  }
}

const CLIENT_VO_SHAPE: Required<Shape<SentClient>> = {
  id: 'number',
  ...shapeOf(CLIENT_COLUMNS),
  clientTagRelationVOList: [{ tagId: 'number', name: 'text' }],
}

export const recordEndpoints = [
  endpoint('/admin/inner/client/clientGet.ac', ({ db, input, user }) => {
    // An unknown id gives a null client and not a refusal, hence the optional chaining below.
    const row = findClient(db, input.number('id'))
    return {
      objClient: row ? toClient(db, user, row) : null,
      clientAlbumList: albumOf(db, row?.id),
      ...(input.text('pageFrom') === 'clientDetail' && {
        ...followsOf(db, row?.id),
        serialCardNumber: row?.serialCardNumber,
      }),
    }
  }),

  endpoint('/admin/inner/client/checkAccessByClientName.ac', ({ db, input, user }) => {
    // An active client comes before a disabled one of the same name, so the refusal below means
    // that no active one exists.
    const sql = 'SELECT * FROM clients WHERE clientName = ? ORDER BY status DESC'
    const row = db.get<ClientRow>(sql, decoded(input.text('clientName')).trim())
    if (!row) return ok({})
    if (row.status !== 1) refuse('该客户已停用')
    const { cellphone } = numbersAsSeenBy(user, row)
    return ok({ client: { id: row.id, clientName: row.clientName, cellphone } })
  }),

  endpoint('/admin/inner/client/getClientsByClientName.ac', ({ db, input, user }) => {
    const sql = 'SELECT * FROM clients WHERE clientName = ? ORDER BY status DESC, id'
    const rows = db.all<ClientRow>(sql, input.text('clientName').trim())
    // Active ones come first, so a first row that is disabled means that all are.
    if (rows[0] && rows[0].status !== 1) refuse('该客户已停用')
    return ok(
      rows.map((row) => {
        const { cellphone } = numbersAsSeenBy(user, row)
        return { id: row.id, clientName: row.clientName, cellphone }
      }),
    )
  }),

  // Here everybody sees the clients of all shops, so no name belongs to a hidden one.
  endpoint('/admin/inner/client/getClientIsOtherSalerOrStore.ac', () => ok({})),

  endpoint('/admin/inner/client/clientPhoneIsUnique.ac', ({ db, input }) =>
    ok(!isNumberTaken(db, input.text('cellphone'), input.number('clientId'))),
  ),

  endpoint('/admin/inner/client/clientBaseInfoSave.ac', (call) => {
    const { db, input, user } = call
    // No right is named for this endpoint, because `storeClient` asks for those that the changes
    // call for. It runs first, since score and debt need the id of a client who may be new.
    const id = storeClient(db, user, input.json<SentClient>(CLIENT_VO_SHAPE, 'clientVO'))
    storeScore(call, id)
    storeOpeningDebt(call, id)
    // Read again, so that the reply shows the score and balance after all three steps.
    return { ...ok(), objClient: toClient(db, user, readClient(db, id)) }
  }),

  endpoint('/admin/inner/client/clientBaseInfoEdit.ac', 'clientEdit', ({ db, input, user }) => {
    const client = input.json<SentClient>(CLIENT_VO_SHAPE, 'clientVO')
    // Without an id `storeClient` would add a new client.
    if (!client.id) refuse('客户不存在或已被删除')
    storeClient(db, user, client)
    return ok()
  }),

  // Those whose name or number is known already are passed over.
  endpoint('/admin/inner/client/clientBaseInfoListSave.ac', 'clientAdd', ({ db, input, user }) => {
    let created = 0
    for (const client of input.jsonList<SentClient>(CLIENT_VO_SHAPE, 'clientVOList')) {
      // Each client is stored before the next is looked at, so a name or number that occurs twice
      // in the list is also passed over the second time.
      if (isNameTaken(db, client.clientName) || isNumberTaken(db, client.cellphone ?? '')) continue
      // An id sent along would make this an edit of a stored client.
      storeClient(db, user, { ...client, id: undefined })
      created++
    }
    // Some passed over is still a success, and the reply gives the number added. Only an import
    // that adds nobody is refused.
    return created > 0 ? ok(created) : refuse('导入失败，所选联系人的名称或手机号已存在')
  }),

  endpoint('/admin/inner/client/clientDelete.ac', 'clientEdit', ({ db, input }) => {
    const id = input.requiredNumber('id')
    // One document of any kind or state is enough to keep the client.
    if (db.value('SELECT 1 FROM documents WHERE clientId = ?', id)) {
      refuse('删除失败，不能删除已发生业务来往的客户')
    }
    db.run('DELETE FROM clients WHERE id = ?', id)
    return ok()
  }),

  endpoint('/admin/inner/client/deleteClientHeadImg.ac', 'clientEdit', ({ db, input }) => {
    db.update('clients', input.requiredNumber('id'), { headImg: '' })
    return ok()
  }),

  endpoint('/admin/inner/client/creditPeriod/getGeneralRule.ac', ({ db }) =>
    ok(readGeneralRule(db)),
  ),

  endpoint('/push/mss/target/zel/targetInfoGet.ac', ({ db, input }) => {
    const sql = 'SELECT clientId AS id, smCall, birthday FROM smsTargets WHERE clientId = ?'
    return ok(db.get<SmsTarget>(sql, input.requiredNumber('clientId')))
  }),

  endpoint('/push/mss/target/zel/targetInfoSaveOrUpdate.ac', 'clientEdit', ({ db, input }) => {
    const { id } = readClient(db, input.requiredNumber('clientId'))
    // The values follow the order of the table's columns: client, `smCall`, birthday.
    const sql = 'INSERT OR REPLACE INTO smsTargets VALUES (?, ?, ?)'
    db.run(sql, id, input.text('smCall'), input.number('birthday'))
    return ok()
  }),
]
