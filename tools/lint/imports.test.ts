/*
 * Each case lints one made-up line as if it were the whole text of a real file, and expects the
 * named rule among the messages. The import is still resolved on disk, so its target must exist,
 * and for `no-cycle` the target's real imports must lead back to `filePath`.
 */
import { ESLint } from 'eslint'
import { expect, it } from 'vitest'

const eslint = new ESLint()

it.each([
  ['src/foundation/core/device.ts', '@/foundation/platform/toast', 'imports/one-way'],
  ['src/foundation/platform/toast.ts', '@/app/automation', 'imports/one-way'],
  ['src/domain/goods/api.ts', '@/features/clients/types', 'imports/one-way'],
  ['src/features/clients/api.ts', '@/features/sales/types', 'imports/one-way'],
  ['src/features/sales/api.ts', '@/features/clients/clientList/clientListCtrl', 'imports/one-way'],
  ['backend/books/stock.ts', '../sales/index', 'imports/one-way'],
  ['src/foundation/core/domains.ts', './serverConfig', 'imports/no-cycle'],
  ['src/domain/goods/types/units.ts', './index', 'imports/no-cycle'],
])('refuses that %s imports as much as a type from %s', async (filePath, imported, rule) => {
  const [result] = await eslint.lintText(`import type { Record } from '${imported}'\n`, {
    filePath,
  })
  expect(result!.messages.map(({ ruleId }) => ruleId)).toContain(rule)
})
