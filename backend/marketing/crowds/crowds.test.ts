/*
 * Checks client crowds through requests: whom the rules find, how a filter narrows the result,
 * what may be changed in a built-in crowd, and the export. shopWithCrowd saves a crowd in a fresh
 * shop and returns membersWith, which fetches its members with a filter and an account of the
 * test's choice.
 */
import readXlsxFile from 'read-excel-file/universal'
import { expect, it } from 'vitest'
import type { Condition, Crowd, CrowdMember, CrowdRow } from '@/features/marketing/crowds/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { CLIENTS } from '../../books/seed/fixed'
import { CLIENT_TAGS } from '../../clients/seed'
import { ACCOUNTS } from '../../session/accounts'
import { openSession } from '../../session/sessions'
import { testShop } from '../../testShop'

const PATH = '/admin/inner/client/clientMarketingCenter'
const { member, debtor, prepaid, vip } = CLIENTS

type Members = Envelope<RowsPage<CrowdMember> & { records: number }>

/**
 * The empty id asks for a new crowd, and the id from the reply is used in all later requests.
 */
async function shopWithCrowd(rules: Condition[]) {
  const shop = testShop()
  const saved = await shop.asOwner<Envelope<Crowd>>(`${PATH}/saveOrUpdateClientCrowdRules.ac`, {
    id: '',
    name: '测试人群',
    remark: '',
    rules,
  })
  const crowdRulesId = saved.object.id
  // The filter travels with the request, apart from the rules saved with the crowd.
  const membersWith = async (filter: Condition[] = [], as = shop.asOwner) =>
    (
      await as<Members>(`${PATH}/getClientCrowdRulesClientList.ac`, {
        crowdRulesId,
        filter,
        page: 1,
      })
    ).object
  return { ...shop, crowdRulesId, membersWith }
}

/**
 * sort without a comparator orders numbers as text, which is enough to make the result independent
 * of row order.
 */
const idsOf = ({ rows }: RowsPage<CrowdMember>) => rows.map(({ clientId }) => clientId).sort()

// Each row holds a label, the rules and the clients expected. seedCrowds puts the member's
// birthday three days ahead and the vip's on today, so a value of 3 must find both. Ranges with
// equal ends ask for one exact value.
it.each<[string, Condition[], number[]]>([
  ['tag', [{ field: 'rulesClientTag', values: [CLIENT_TAGS.delivery.id] }], [debtor.id]],
  ['points', [{ field: 'clientScore', values: [3150, 3150] }], [member.id]],
  ['a coming birthday', [{ field: 'birthday', values: [3] }], [member.id, vip.id]],
  ['her birthday today', [{ field: 'birthday', values: [0] }], [vip.id]],
  ['money in hand', [{ field: 'clientBalance', values: [-50, -50] }], [prepaid.id]],
])('finds members by %s', async (_, rules, ids) => {
  const { membersWith } = await shopWithCrowd(rules)
  // Other seeded clients may match as well, so the expected ones need only be among those found.
  expect(idsOf(await membersWith())).toEqual(expect.arrayContaining(ids))
})

it('narrows a crowd, and finds no hidden number by its parts', async () => {
  const { membersWith, asSalesperson, db } = await shopWithCrowd([])
  const byNumber = [{ field: 'searchKey', values: [member.cellphone] }]
  expect(idsOf(await membersWith(byNumber))).toEqual([member.id])
  // With userId cleared, the salesperson gets the numbers masked.
  db.run('UPDATE clients SET userId = NULL')
  expect((await membersWith([], asSalesperson)).rows[0]?.cellphone).toContain('****')
  // The search that found one client for the owner must find none here, or trying numbers would
  // reveal what the mask hides.
  expect((await membersWith(byNumber, asSalesperson)).records).toBe(0)
})

it('keeps the rules of a built-in crowd, and resets the others to theirs', async () => {
  const { asOwner } = testShop()
  const { object: crowds } = await asOwner<Envelope<CrowdRow[]>>(
    `${PATH}/getClientCrowdRulesList.ac`,
  )
  // The first is stored with defaultCrowdRules 0 and the second with 1, so the same change is
  // accepted for one and refused for the other.
  const [valuable, birthday] = ['高价值客户', '生日客户'].map((name) =>
    crowds.find((crowd) => crowd.name === name),
  )
  const save = (crowd?: CrowdRow) =>
    asOwner(`${PATH}/saveOrUpdateClientCrowdRules.ac`, { ...crowd, rules: [] })
  expect(await save(birthday)).toMatchObject({ statusCode: 0 })
  expect(await save(valuable)).toMatchObject({ statusCode: 1 })
  const reset = await asOwner<Envelope<{ rules: string }>>(
    `${PATH}/resetDefaultClientCrowdRules.ac`,
    { id: valuable?.id },
  )
  // The save above emptied the rules, so a single rule shows that the initial ones are back.
  expect(JSON.parse(reset.object.rules)).toHaveLength(1)
})

it('exports the wanted members as a workbook', async () => {
  const { app, crowdRulesId, db } = await shopWithCrowd([])
  // Sent to the app directly, with a session header of its own, because the reply is a binary
  // workbook.
  const reply = await app.request(`/zel${PATH}/exportClientList.ac`, {
    method: 'POST',
    headers: { ZELSessionSID: openSession(db, ACCOUNTS.owner.id) },
    body: JSON.stringify({ crowdRulesId, page: 1, pageSize: 3, filter: [] }),
  })
  const [sheet] = await readXlsxFile(await reply.arrayBuffer())
  // A heading row and the three members that pageSize allows.
  expect(sheet?.data).toHaveLength(4)
})
