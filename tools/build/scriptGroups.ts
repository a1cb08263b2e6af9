import { readFileSync } from 'node:fs'
import path from 'node:path'
import type { Plugin, Rolldown } from 'vite'
import { vantFolderOf } from './vantStyles.ts'

type Graph = Pick<Rolldown.PluginContext, 'getModuleInfo'>

const WIDGETS = path.resolve('src/foundation/widgets/index.ts')
const VANT = /[\\/]vant[\\/]es[\\/]index\.mjs$/

function namesTaken(code: string, from: string): string[] {
  const imports = code.matchAll(new RegExp(`\\{([^}]*)\\} from ["']${from}["']`, 'g'))
  return [...imports].flatMap(([, list = '']): string[] => list.match(/\w+/g) ?? [])
}

/** An index would lead to all that it lists. This gives the files of what a module takes from it. */
function behindIndex(index: string, code: string): string[] {
  const beside = (file: string) => path.join(index, '..', file)
  if (VANT.test(index)) {
    return namesTaken(code, 'vant').map((name) => beside(`${vantFolderOf(name)}/index.mjs`))
  }
  if (index !== WIDGETS) return [index]
  const names = namesTaken(code, '@/foundation/widgets')
  return [...readFileSync(index, 'utf8').matchAll(/\{([^}]*)\} from '([^']+)'/g)]
    .filter(([, list = '']) => list.match(/\w+/g)?.some((name) => names.includes(name)))
    .map(([, , file = '']) => beside(file.endsWith('.vue') ? file : `${file}.ts`))
}

/** Gives modules with all that they need before they can run. */
function reachIn(graph: Graph) {
  const known = new Map<string, string[]>()
  function importsOf(id: string): string[] {
    const { importedIds = [], code } = graph.getModuleInfo(id) ?? {}
    return importedIds.flatMap((next) => behindIndex(next, code ?? ''))
  }
  return (ids: string[]) => {
    const found = new Set(ids)
    for (const id of found) {
      if (!known.has(id)) known.set(id, importsOf(id))
      known.get(id)?.forEach((next) => found.add(next))
    }
    return found
  }
}

/** `src/domain/goods/goodsEdit/…` lies in the room `goods` and its folder `goodsEdit`. */
function placeOf(id: string): { room: string; folder: string } | undefined {
  if (/node_modules[\\/]@?vant/.test(id)) return { room: 'widgets', folder: '' }
  const [source, , room = '', folder = ''] = path.relative('', id).split(path.sep)
  return source === 'src' ? { room, folder } : undefined
}

/** What comes from outside, but for what nearly every screen has. */
function libraryOf(id: string): string[] {
  const name = /node_modules[\\/](@[^\\/]+[\\/])?([^\\/]+)(?!.*node_modules)/.exec(id)
  return name?.[2] && !/vant|tanstack/.test(name[0]) ? [name[2]] : []
}

/**
 * Left alone, the bundler writes a file for each combination of screens that share a module, and an
 * editor opens with dozens of them. Here what several screens share comes as one file a room, and
 * what only one screen shares with its windows as one file of that screen. What needs a library stays
 * beside it, so that no other screen waits for barcodes or spreadsheets. Since rooms import one way,
 * so do these files.
 *
 * `stages` are the modules that every start loads, in their order. Each stage is one file.
 */
export function scriptGroups(stages: Record<string, string[]>): Plugin {
  const groups = new Map<string, string>()
  return {
    name: 'script-groups',
    apply: 'build',
    buildEnd() {
      const ids = [...this.getModuleIds()]
      const reach = reachIn(this)
      const join = (id: string, group: string) => groups.has(id) || groups.set(id, group)

      for (const [stage, modules] of Object.entries(stages)) {
        const roots = ids.filter((id) => modules.some((name) => id.endsWith(name)))
        for (const id of reach(roots)) join(id, stage)
      }

      const users = new Map<string, string[]>()
      for (const entry of ids.filter((id) => this.getModuleInfo(id)?.dynamicImporters.length)) {
        const { room, folder } = placeOf(entry) ?? { room: entry, folder: '' }
        for (const id of reach([entry]))
          users.set(id, [...(users.get(id) ?? []), `${room}-${folder}`])
      }
      const loadedByStart = new Set(groups.keys())
      function librariesOf(id: string): string[] {
        const needs = [...reach([id])].filter((need) => !loadedByStart.has(need))
        // In one order, or two files of the same libraries could need each other.
        return [...new Set(needs.flatMap(libraryOf))].sort()
      }
      for (const [id, [first, ...others]] of users) {
        const room = placeOf(id)?.room
        if (!room || !first || others.length === 0) continue
        const group = others.every((user) => user === first) ? first : room
        join(id, [group, ...librariesOf(id)].join('-'))
      }
    },
    outputOptions: (options) => ({
      ...options,
      codeSplitting: {
        includeDependenciesRecursively: false,
        groups: [{ debugName: 'rooms', name: (id) => groups.get(id) }],
      },
    }),
  }
}
