/*
 * Walks one label template through the endpoints to check who may change it and when. The steps
 * share one shop and build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import type { LabelTemplateReply } from '@/domain/printing/labels/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { testShop } from '../../testShop'

const { asOwner, asSalesperson } = testShop()

const [SAVE, DELETE] = ['saveTemplate', 'deleteTemplate'].map(
  (name) => `/cloudprint/cmd/zel/${name}.ac`,
) as [string, string]

test('only a template of the company is changed, by who may, from its latest version', async () => {
  const list = await asOwner<Envelope<LabelTemplateReply[]>>(
    '/cloudprint/cmd/zel/getTemplateList.ac',
    { orderType: 203 },
  )
  // A system template has cid 0, which is falsy; the company's own has the company's id.
  const [system, own] = [list.object.find(({ cid }) => !cid), list.object.find(({ cid }) => cid)]

  expect((await asOwner(SAVE, system)).content).toContain('系统模板')
  expect((await asOwner(DELETE, system)).content).toContain('系统模板')
  expect((await asSalesperson(SAVE, own)).content).toContain('权限不足')
  expect((await asOwner(SAVE, own)).statusCode).toBe(1)
  // This sends the same version again. The save before it raised the stored one, so the copy is
  // now out of date.
  expect((await asOwner(SAVE, own)).statusCode).toBe(1404)

  // Makes the own template the default, which is what the next delete must run into.
  await asOwner('/admin/system/printTemplate/applyCustomTemplate.ac', {
    orderType: 203,
    templateType: own?.templateType,
  })
  expect((await asOwner(DELETE, own)).content).toContain('已设为默认模板,不允许删除')
})
