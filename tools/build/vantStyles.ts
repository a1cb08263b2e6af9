/*
 * At build time the import of Vant's whole style sheet is answered with a virtual module instead.
 * Its text is made by scanning the sources under `src` for names imported from `vant`, turning
 * each name into the path of its component's style, and importing those that exist.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import type { Plugin } from 'vite'

const ALL_STYLES = 'vant/lib/index.css'
/**
 * The leading `\0` marks a virtual module by Rollup's convention, so that other plugins do not
 * look for such a file.
 */
const USED_STYLES = '\0used-vant-styles'

function namesImportedFromVant(): string[] {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
  return files
    .filter((file) => /\.(ts|vue)$/.test(file))
    .map((file) => readFileSync(path.join('src', file), 'utf8'))
    .flatMap((source) => [...source.matchAll(/import \{([^}]*)\} from 'vant'/g)])
    .flatMap(([, names = '']) => names.match(/\w+/g) ?? [])
}

/** `ImagePreview` and `showImagePreview` both live in `image-preview`. */
export function vantFolderOf(name: string): string {
  // `showImagePreview` becomes `ImagePreview`, then `Image-Preview`, then `image-preview`: `\B`
  // keeps a hyphen from the first letter.
  return name
    .replace(/^show/, '')
    .replace(/\B[A-Z]/g, '-$&')
    .toLowerCase()
}

const styleOf = (name: string) => `vant/es/${vantFolderOf(name)}/style/index.mjs`

/** Every start reads the whole style sheet, so the build keeps only the components in use. */
export const usedVantStyles = (): Plugin => ({
  name: 'used-vant-styles',
  apply: 'build',
  enforce: 'pre',
  resolveId: { filter: { id: new RegExp(`^${ALL_STYLES}$`) }, handler: () => USED_STYLES },
  load: {
    filter: { id: new RegExp(`^${USED_STYLES}$`) },
    // `Toast` and `showToast` share a folder, hence the set. Names without a style of their own,
    // such as types, drop out at `existsSync`.
    handler: () =>
      [...new Set(namesImportedFromVant().map(styleOf))]
        .filter((style) => existsSync(path.join('node_modules', style)))
        .sort()
        .map((style) => `import '${style}'`)
        .join('\n'),
  },
})
