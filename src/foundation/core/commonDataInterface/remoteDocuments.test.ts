/*
 * Checks which address each document is read from, depending on the server in use. Every row sets
 * the servers, calls one reader against a stubbed `fetch` and looks at the address requested.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ServerConfig } from '../serverConfig'
import { getCommonConfigs, getDmsDocument, getPrintConfigs } from './remoteDocuments'

const before = { ...ServerConfig }
const getAbout = () => getDmsDocument('about')

afterEach(() => void Object.assign(ServerConfig, before))

test.each([
  ['web.cvo', getCommonConfigs, 'cvo.example/download/data/commonConfig'],
  ['ex', getCommonConfigs, 'cvo.example/download/data/commonConfig'],
  ['dev', getCommonConfigs, 'site.example/download/data/commonConfig'],
  ['web', getAbout, 'cdn.example/dms/prod/559ee80f6af45a9d7823fc8cc031f0c1'],
  ['dev', getAbout, 'cdn.example/dms/prod/95438255b48e0a59ef0dfd8b528fa632'],
  ['web', getPrintConfigs, 'cdn.example/res/business/download/zel/data/printConfigs_v5_25_0'],
  ['dev', getPrintConfigs, 'site.example/download/data/printConfigs_v5_25_0'],
])('the server %s has its document past every cache (%#)', async (server, read, file) => {
  const fetch = vi.fn<typeof globalThis.fetch>(async () => Response.json({}))
  vi.stubGlobal('fetch', fetch)
  Object.assign(ServerConfig, {
    currentServer: `https://${server}.example/zel`,
    cvoServer: 'https://site.example',
    cdnServer: 'https://cdn.example',
  })
  await read()
  // The match stops at `random=` because the time that follows differs on each run.
  expect(fetch.mock.lastCall?.[0]).toContain(`https://${file}.json?random=`)
})
