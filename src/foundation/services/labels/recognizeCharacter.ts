import { readDocument } from '@/foundation/core/commonDataInterface'
import { device } from '@/foundation/core/device'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, withSpinner } from '@/foundation/platform'
import { pluginProxy, quietly, whilePatient } from '@/foundation/plugins'
import { startCamera } from '../pictures/camera'
import { readLabel, RULE_FILE, rulesOf, type LabelField } from './labelRules'

let ruleJson: unknown

/** Without the published rules the built-in ones serve, and the next label asks for them again. */
async function loadRules() {
  ruleJson ??= await readDocument(ServerConfig.cdnServer + RULE_FILE).catch(() => undefined)
  return rulesOf(ruleJson)
}

async function readLines(): Promise<string[] | undefined> {
  const reader = pluginProxy.textRecognition
  // A browser asks for the lines in place of a photo.
  if (!device.isPhone) return quietly(reader?.recognize(''))
  const photo = await startCamera({ allowEdit: false })
  if (!photo) return undefined
  const lines = await withSpinner(whilePatient(quietly(reader?.recognize(photo))))
  if (Array.isArray(lines)) return lines.map(String)
  toastShow('标签识别失败，请重试')
}

/** Reads a goods label. Answers nothing when it was given up, or held none of the wanted fields. */
export async function runRecognizeCharacter({ key, toast }: { key: LabelField[]; toast: string }) {
  const rules = loadRules()
  const lines = await readLines()
  if (!lines) return undefined
  const label = readLabel(lines, await withSpinner(rules))
  if (key.some((field) => label[field])) return label
  toastShow(toast)
}
