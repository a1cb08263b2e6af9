import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    runFolder: string
  }
}

/** Gives the tests of a run a folder in common, and removes it after them. */
export default function giveRunFolder(project: TestProject) {
  const folder = mkdtempSync(path.join(tmpdir(), 'corvio-'))
  project.provide('runFolder', folder)
  // While watching, what a run has left was made by older sources.
  project.onTestsRerun(() => {
    for (const name of readdirSync(folder)) rmSync(path.join(folder, name))
  })
  return () => rmSync(folder, { recursive: true })
}
