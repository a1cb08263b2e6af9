// Without an argument: types, lint, format and unused code of the whole project, side by side.
// With a room's name: the same for its folders, and then its unit tests and its journeys.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'

/** Prints a command's output in one piece, so that commands beside it do not cut in. */
function passes(command: string): Promise<boolean> {
  const child = spawn(command, { shell: true })
  const output: Buffer[] = []
  for (const stream of [child.stdout, child.stderr])
    stream.on('data', (chunk) => output.push(chunk))
  return new Promise((resolve) =>
    child.on('close', (code) => {
      console.log(`${code === 0 ? '✓' : '✗'} ${command}\n${Buffer.concat(output)}`.trim())
      resolve(code === 0)
    }),
  )
}

function foldersOf(room: string): string[] {
  const places = ['src', 'src/foundation', 'src/domain', 'src/features', 'backend', 'e2e']
  const folders = places.map((place) => `${place}/${room}/`).filter(existsSync)
  if (folders.length === 0) throw new Error(`There is no room called ${room}`)
  return folders
}

const folders = process.argv.slice(2).flatMap(foldersOf)
const paths = folders.join(' ') || '.'
const journeys = folders.filter((folder) => folder.startsWith('e2e/'))

const sideBySide = [
  'vue-tsc --noEmit',
  `eslint --max-warnings 0 --cache --cache-location .cache/eslint ${paths}`,
  `prettier --check --cache --cache-location .cache/prettier --log-level warn ${paths}`,
  folders.length > 0
    ? `vitest run --reporter dot --passWithNoTests ${paths}`
    : 'knip --no-progress',
]

let isGood = (await Promise.all(sideBySide.map(passes))).every(Boolean)
if (isGood && journeys.length > 0)
  isGood = await passes(`npm run test:e2e -- ${journeys.join(' ')}`)
process.exitCode = isGood ? 0 : 1
