import { existsSync, readFileSync, statSync } from 'node:fs'
import path from 'node:path'

const SOURCE = path.resolve(import.meta.dirname, '../../src')

/** Bottom to top. Every folder of `src/` that is not named here is an area of the business. */
const ROOMS = [
  'core',
  'plugins',
  'platform',
  'widgets',
  'browserPlugins',
  'commonModule',
  'startup',
  'tab',
  'homePage',
  '(areas)',
  'app',
]
const AREA_LEVEL = ROOMS.indexOf('(areas)')

/** Besides its top-level files, an area offers these folders to other areas. */
const OFFERED_FOLDERS = ['pickers', 'rules', 'parts']

const levelOf = (room) => (ROOMS.includes(room) ? ROOMS.indexOf(room) : AREA_LEVEL)
const segmentsOf = (file) => path.relative(SOURCE, file).split(path.sep)

function resolveImport(specifier, importer) {
  if (!/^(@\/|\.)/.test(specifier)) return undefined
  const base = specifier.startsWith('@/')
    ? path.join(SOURCE, specifier.slice(2))
    : path.resolve(path.dirname(importer), specifier)
  return [base, `${base}.ts`, path.join(base, 'index.ts')].find(
    (file) => existsSync(file) && statSync(file).isFile(),
  )
}

function onEveryImport(context, check) {
  const visit = (node) => {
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

const oneWay = {
  create: (context) =>
    onEveryImport(context, (node, target) => {
      const [from] = segmentsOf(context.filename)
      const [to, ...inside] = segmentsOf(target)
      if (from === to || to === '..') return
      if (levelOf(to) > levelOf(from)) {
        context.report({ node, message: `${from}/ lies below ${to}/ and may not use it.` })
      } else if (
        levelOf(to) === AREA_LEVEL &&
        levelOf(from) === AREA_LEVEL &&
        inside.length > 1 &&
        !OFFERED_FOLDERS.includes(inside[0])
      ) {
        context.report({ node, message: `${to}/${inside[0]}/ is not offered to other areas.` })
      }
    }),
}

// Types and what is loaded on demand do not take part in the order of evaluation.
const EAGER_IMPORT = /^(?:import|export)\s+(?!type\s)(?:[\w\s{},*$]*?from\s+)?'([^']+)'/gm
const eagerImports = new Map()

function eagerImportsOf(file) {
  const changedAt = statSync(file).mtimeMs
  if (eagerImports.get(file)?.changedAt !== changedAt) {
    const found = [...readFileSync(file, 'utf8').matchAll(EAGER_IMPORT)]
    const targets = found.flatMap(([, specifier]) => resolveImport(specifier, file) ?? [])
    eagerImports.set(file, { changedAt, targets })
  }
  return eagerImports.get(file).targets
}

function findWay(from, goal, seen) {
  if (from === goal) return [goal]
  if (seen.has(from)) return undefined
  seen.add(from)
  for (const next of eagerImportsOf(from)) {
    const way = findWay(next, goal, seen)
    if (way) return [from, ...way]
  }
  return undefined
}

const noCycle = {
  create(context) {
    const seen = new Set()
    return onEveryImport(context, (node, target) => {
      if (node.type === 'ImportExpression' || (node.importKind ?? node.exportKind) === 'type')
        return
      const way = findWay(target, context.filename, seen)
      if (!way) return
      const ring = way.map((file) => path.relative(context.cwd, file)).join(' → ')
      context.report({ node, message: `This import closes a ring: ${ring}` })
    })
  },
}

export default { rules: { 'one-way': oneWay, 'no-cycle': noCycle } }
