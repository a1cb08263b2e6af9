/*
 * Checks that neither saveSetting nor addFirstCategory overwrites the agentConfig row when its
 * text is unreadable or it appeared after the profile was loaded.
 */
import { expect, it, vi } from 'vitest'
import { connectShop } from '../../../../backend/connectShop'
import { newProfile } from '../rules/agentProfile'
import { addFirstCategory, agent, agentLoaded, saveSetting } from './agentProfile'

it('never saves over a profile that could not be read, or that a colleague has saved since', async () => {
  const db = connectShop()
  db.insert('agentConfig', { config: '一半' })
  await expect(saveSetting(newProfile())).rejects.toThrow()
  expect(db.value('SELECT config FROM agentConfig')).toBe('一半')

  db.run('DELETE FROM agentConfig')
  // Loads while the table is empty, so the row inserted next is one that the loaded profile knows
  // nothing of.
  await agentLoaded()
  const config = JSON.stringify({ firstCategoryId: 7, introduce: '老店' })
  db.insert('agentConfig', { config })
  expect(await addFirstCategory()).toBe(false)
  expect(agent.aiSettingModalData).toMatchObject({ firstCategoryId: 7, introduce: '老店' })
  expect(db.value('SELECT config FROM agentConfig')).toBe(config)
  vi.unstubAllGlobals()
})
