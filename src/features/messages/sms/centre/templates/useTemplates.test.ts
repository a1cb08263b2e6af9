/*
 * Checks that the template editor still gets a signature when the centre holds no account data.
 * The account is then fetched through the mocked API, and its signName must arrive among the props
 * given to the mocked editor window.
 */
import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import type { SmsDocument } from '../../types'
import type { CategoryChoice } from '../useCategoryChoice'
import type { SmsCentre } from '../smsCentreCtrl'
import { openTemplateEditor } from './templateWindows'
import { useTemplates } from './useTemplates'

vi.mock('./templateWindows')
vi.mock('../../api', () => ({
  getTemplates: async () => ({ templateList: [], sysAccountId: '' }),
  getUserCategory: async () => ({}),
  getSmsAccountInfo: async () => ({ signName: '国华', emergencyMobile: '' }),
}))

it('stores no template without the signature because the account could not be read at first', async () => {
  // An empty ref stands for an account that has not been read.
  const centre = { account: { data: ref() } } as SmsCentre
  const choice = { module: ref({ id: 1 }), category: ref({ id: 2 }) } as CategoryChoice
  // The scope gives the computed values and watchers an owner, as no component is mounted here.
  const templates = effectScope().run(() =>
    useTemplates({ centre, document: {} as SmsDocument, choice, mayCopy: () => true }),
  )
  await templates?.addTemplate()
  expect(vi.mocked(openTemplateEditor).mock.lastCall?.[0]).toMatchObject({ signature: '国华' })
})
