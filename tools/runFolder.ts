import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    runFolder: string
  }
}

/** Gives the tests of a run a folder in common, and removes it after them. */
export default function giveRunFolder({ provide }: TestProject) {
  const folder = mkdtempSync(path.join(tmpdir(), 'corvio-'))
  provide('runFolder', folder)
  return () => rmSync(folder, { recursive: true })
}
