// `npm run check`: types, lint, format and unused code of the whole project, side by side.
// `npm run check -- ROOM`: types, lint and format of that room's folders, and its unit tests. Also those of the
// other rooms in which a file is changed and not yet committed. Where that is the stand-in's, all of it is tested.
// It names the journeys that may wait in vain for a text which such a change has taken out.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'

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

const FOLDER = /^(backend|src(\/(foundation|domain|features))?)\/\w+\//

/** Of the other rooms, those in which a file is changed and not yet committed. */
function changedBeside(folders: string[]): string[] {
  const changes = 'git diff --name-only HEAD && git ls-files --others --exclude-standard'
  // Sources that came without their history have none.
  const { stdout } = spawnSync(changes, { shell: true, encoding: 'utf8' })
  const changed = stdout.split('\n').flatMap((file) => FOLDER.exec(file)?.[0] ?? [])
  return [...new Set(changed)].filter((folder) => !folders.includes(folder))
}

const sourcesIn = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => /(?<!\.test)\.(ts|vue)$/.test(name))
    .map((name) => ({ file: `${folder}/${name}`, text: readFileSync(`${folder}/${name}`, 'utf8') }))

const CHINESE = /[\p{Script=Han}，。？！、：；“”【】…]+/gu

/**
 * Names each journey with a text that a change has taken out and no source holds now. That fails
 * nothing, as the app may put the same text together from parts.
 */
function tellOfLostTexts() {
  const changes = 'git diff --unified=0 HEAD -- src backend ":!*.test.ts"'
  const { stdout } = spawnSync(changes, { shell: true, encoding: 'utf8' })
  const lines = stdout.split('\n').filter((line) => line.startsWith('-'))
  const removed = lines.join('\n')
  if (!removed.match(CHINESE)) return
  const now = [...sourcesIn('src'), ...sourcesIn('backend')].map(({ text }) => text).join('\n')
  for (const { file, text } of sourcesIn('e2e')) {
    const named = [...new Set(text.match(CHINESE))]
    const lost = named.filter((words) => removed.includes(words) && !now.includes(words))
    if (lost.length > 0) console.log(`! ${file} names what no source holds now: ${lost.join(' ')}`)
  }
}

/**
 * A project of these folders and what they import. Screens are opened by their names, so the other
 * rooms' screens are not part of it: only what all rooms add to the shared types, and the files of
 * `core/` to which they add, as perhaps nothing here imports those.
 */
function projectOf(rooms: string[], folders: string[]): string {
  const name = `.cache/${rooms.join('-')}.json`
  const shared = ['src/**/additions.ts', 'src/foundation/core/*.ts', 'tools/runFolder.ts']
  const include = [...folders, ...shared]
  const project = {
    extends: '../tsconfig.json',
    compilerOptions: { tsBuildInfoFile: `${name}.tsbuildinfo`.replace('.cache', '.') },
    include: include.map((path) => `../${path}`),
  }
  mkdirSync('.cache', { recursive: true })
  writeFileSync(name, JSON.stringify(project))
  return name
}

const rooms = process.argv.slice(2)
const folders = rooms.flatMap(foldersOf)
const paths = folders.join(' ') || '.'
const others = rooms.length > 0 ? changedBeside(folders) : []
const tests = [...folders, ...others].join(' ')

const commands = [
  rooms.length > 0 ? `vue-tsc -p ${projectOf(rooms, folders)}` : 'vue-tsc',
  `eslint --max-warnings 0 --cache --cache-location .cache/eslint ${paths}`,
  `prettier --check --cache --cache-location .cache/prettier --log-level warn ${paths}`,
  rooms.length > 0 ? `vitest run --reporter dot --passWithNoTests ${tests}` : 'knip --no-progress',
]
// All rooms of the stand-in keep the same books, so any of its tests may tell what a change has broken.
if (others.some((folder) => folder.startsWith('backend')))
  commands.push('vitest run --reporter dot --project node backend/')

const results = await Promise.all(commands.map(passes))
if (rooms.length > 0) tellOfLostTexts()
process.exitCode = results.every(Boolean) ? 0 : 1
