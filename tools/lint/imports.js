/*
 * Two lint rules keep the rooms of the project in order. Both visit the imports and re-exports of
 * a file and resolve each to a file on disk. `one-way` then compares the rooms of both ends by
 * their places in `ROOMS`, while `no-cycle` follows imports from the target to see whether they
 * lead back. What such a file imports is kept in `importsOf` between files.
 */
import { existsSync, readFileSync, statSync } from 'node:fs'
import path from 'node:path'
import { FLOORS, placeOf, ROOMS } from './rooms.js'

const PROJECT = path.resolve(import.meta.dirname, '../..')
const SOURCE = path.join(PROJECT, 'src')

/** Besides its top-level files, a feature offers these folders to later features. */
const OFFERED_FOLDERS = ['pickers', 'rules', 'parts']
/** And these files of its subjects, such as `coupons/api.ts`. */
const OFFERED_FILES = ['api.ts', 'types.ts']

function resolveImport(specifier, importer) {
  // Packages are neither `@/` nor relative, so no rule looks at them.
  if (!/^(@\/|\.)/.test(specifier)) return undefined
  const base = specifier.startsWith('@/')
    ? path.join(SOURCE, specifier.slice(2))
    : path.resolve(path.dirname(importer), specifier)
  // A folder exists too, so `isFile` is needed to get from `goods` to `goods/index.ts`.
  return [base, `${base}.ts`, path.join(base, 'index.ts')].find(
    (file) => existsSync(file) && statSync(file).isFile(),
  )
}

function onEveryImport(context, check) {
  const visit = (node) => {
    // `export const a = 1` has no source, and that of `import(name)` is no string: both are passed
    // over.
    const specifier = node.source?.value
    const target = typeof specifier === 'string' && resolveImport(specifier, context.filename)
    if (target) check(node, target)
  }
  return {
    ImportDeclaration: visit,
    ImportExpression: visit,
    ExportNamedDeclaration: visit,
    ExportAllDeclaration: visit,
  }
}

function objection(from, to) {
  if (!ROOMS.includes(from.room)) return `${from.room}/ is not among the rooms of rooms.js.`
  if (from.side === 'src' && to.side === 'backend') return 'The app may not use the stand-in.'
  if (from.room === to.room) return undefined
  // The stand-in keeps its books below all rooms, but in the records of the rooms that show them.
  const isShared =
    from.side === 'backend' && to.side === 'src' && FLOORS.standIn.includes(from.room)
  // So `backend/books` may import from `src/domain/goods`, though `goods` comes later in `ROOMS`.
  // From `src/features/sales` it may not, as the next check refuses that.
  if (isShared && !FLOORS.features.includes(to.room)) return undefined
  if (ROOMS.indexOf(to.room) > ROOMS.indexOf(from.room)) {
    return `${from.room}/ lies below ${to.room}/ and may not use it.`
  }
  // `clients/types.ts` lies at the top and is offered; `clients/clientList/clientListCtrl.ts`
  // meets none of the three conditions.
  const isOffered =
    to.inside.length === 1 ||
    OFFERED_FOLDERS.includes(to.inside[0]) ||
    (to.inside.length === 2 && OFFERED_FILES.includes(to.inside[1]))
  if (to.side === 'src' && from.side === 'src' && FLOORS.features.includes(to.room) && !isOffered) {
    return `${to.room}/${to.inside[0]}/ is not offered to other rooms.`
  }
}

const oneWay = {
  create: (context) =>
    onEveryImport(context, (node, target) => {
      const [from, to] = [context.filename, target].map((file) =>
        placeOf(path.relative(PROJECT, file)),
      )
      // `placeOf` gives undefined for a file in no room, and then nothing is compared.
      const message = from && to && objection(from, to)
      if (message) context.report({ node, message })
    }),
}

// What is loaded on demand closes no ring.
const IMPORT = /^(?:import|export)\s+(?:[\w\s{},*$]*?from\s+)?'([^']+)'/gm
const importsOf = new Map()

function readImports(file, text) {
  const found = [...text.matchAll(IMPORT)]
  const targets = found.flatMap(([, specifier]) => resolveImport(specifier, file) ?? [])
  importsOf.set(file, targets)
}

/**
 * Searches depth first and builds the way on its return. If `a.ts` imports `b.ts` and that imports
 * `a.ts`, the search from `b.ts` gives `b.ts → a.ts`. The goal is tested before `seen`, which ends
 * the search in rings that do not touch the goal.
 */
function findWay(from, goal, seen) {
  if (from === goal) return [goal]
  if (seen.has(from)) return undefined
  seen.add(from)
  if (!importsOf.has(from)) readImports(from, readFileSync(from, 'utf8'))
  for (const next of importsOf.get(from)) {
    const way = findWay(next, goal, seen)
    if (way) return [from, ...way]
  }
  return undefined
}

const noCycle = {
  create(context) {
    // What is known of a file outlives edits in an editor, which lints each file as it changes.
    readImports(context.filename, context.sourceCode.text)
    // Shared by all imports of this file, so no file is searched twice. Where two imports reach a
    // ring through the same file, the first is reported.
    const seen = new Set()
    return onEveryImport(context, (node, target) => {
      if (node.type === 'ImportExpression') return
      const way = findWay(target, context.filename, seen)
      if (!way) return
      const ring = way.map((file) => path.relative(context.cwd, file)).join(' → ')
      context.report({ node, message: `This import closes a ring: ${ring}` })
    })
  },
}

export default { rules: { 'one-way': oneWay, 'no-cycle': noCycle } }
