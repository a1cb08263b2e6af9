/*
 * Lists the fans of the official account and ties them to clients of the shop. Linking keeps the
 * pairs one to one: a fan row has room for one clientId, and a client is taken from her earlier
 * fan before she gets a new one. Another endpoint goes the opposite way and finds the fan of a
 * given client.
 */
import type { FanQuery, FanRow } from '@/features/messages/officialAccount/types'
import { readClient } from '../../books/clients'
import { fanOfClient, findFan } from '../../clients/fans'
import { type Call, endpoint } from '../../frame/area'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'

/** Whoever stops following is no longer known here. */
const LIST = `
  SELECT fans.id, openid, nickname, subscribeTime, clientId, clientName
  FROM fans LEFT JOIN clients ON clients.id = clientId
  WHERE (:id IS NULL OR fans.id = :id)
    AND instr(nickname, :nickname)
    AND :subscribe IS NOT 0
    AND (:relatedClient IS NULL OR (clientId IS NOT NULL) = :relatedClient)
    AND (:startTime IS NULL OR subscribeTime >= :startTime)
    AND (:endTime IS NULL OR subscribeTime < :endTime)
  ORDER BY subscribeTime DESC, fans.id DESC`

/**
 * Page fields are spread beside those of ok(), so they sit at the top level of the reply and not
 * inside its object.
 */
function listFans(call: Call) {
  const { id, nickname, subscribe, relatedClient, startTime, endTime } = call.input.json<FanQuery>({
    id: 'number',
    nickname: 'text',
    subscribe: 'number',
    relatedClient: 'number',
    startTime: 'number',
    endTime: 'number',
  })
  // Null switches a filter off. For id and times 0 also means absent, so || is used; subscribe and
  // relatedClient keep 0 through ??, because there it is an answer. relatedClient 0 lists fans
  // without a client, and subscribe 0 lists nobody.
  const values = {
    subscribe: subscribe ?? null,
    relatedClient: relatedClient ?? null,
    id: id || null,
    startTime: startTime || null,
    endTime: endTime || null,
  }
  // An empty nickname is found in any text by instr, so it lets all fans through. Null would match
  // none.
  return { ...ok(), ...readPage<FanRow>(call, LIST, { ...values, nickname: nickname ?? '' }) }
}

const LINK = 1
const UNLINK = 2

function relateOrUntie({ db, input }: Call) {
  const fan = findFan(db, input.requiredNumber('userId')) ?? refuse('粉丝不存在或已取消关注')
  const operate = input.number('operate')
  if (operate === UNLINK) {
    // The request must name the client the fan is linked to now, so an outdated screen cannot undo
    // a newer link.
    if (fan.clientId !== input.number('clientId')) refuse('该粉丝未关联此客户')
    db.update('fans', fan.id, { clientId: null })
    return ok(undefined, '取消关联成功')
  }
  if (operate !== LINK) refuse('操作不支持')
  const client = readClient(db, input.requiredNumber('clientId'))
  // Frees the client from any earlier fan first. If she was linked to fan 1 and is now given to
  // fan 2, fan 1 ends up with no client. Without this step both would stay linked and she would be
  // told everything twice.
  db.run('UPDATE fans SET clientId = NULL WHERE clientId = ?', client.id)
  db.update('fans', fan.id, { clientId: client.id })
  return ok(undefined, '关联成功')
}

const PATH = '/push/wechat/zel/componentUser'

export const fanEndpoints = [
  endpoint(`${PATH}/getUsers.ac`, 'marketingManagementView', listFans),
  endpoint(`${PATH}/relateOrUntieUser.ac`, 'marketingManagementEdit', relateOrUntie),
  endpoint('/admin/inner/client/wechatFans/getFansRelatedClient.ac', ({ db, input }) => {
    // A client without a fan is no error: the reply then carries no fan. Otherwise just the
    // nickname is passed on.
    const fan = fanOfClient(db, input.requiredNumber('clientId'))
    return ok(fan && { nickname: fan.nickname })
  }),
]
