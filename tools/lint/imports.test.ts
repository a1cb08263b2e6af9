import { ESLint } from 'eslint'
import { expect, it } from 'vitest'

const eslint = new ESLint()

it.each([
  ['src/core/device.ts', '@/platform/toast', 'imports/one-way'],
  ['src/platform/toast.ts', '../app/automation', 'imports/one-way'],
  ['src/core/domains.ts', './serverConfig', 'imports/no-cycle'],
])('refuses that %s imports %s', async (filePath, imported, rule) => {
  const [result] = await eslint.lintText(`import '${imported}'\n`, { filePath })
  expect(result!.messages.map(({ ruleId }) => ruleId)).toContain(rule)
})
