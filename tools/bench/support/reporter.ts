/*
 * Passes on what the benches print and sends failures to the error output, so that they don't mix
 * with the measures.
 */
import type { Reporter, TestCase, TestError, TestResult } from '@playwright/test/reporter'

/** Leaves the standard output to the measures, one line each. */
export default class BenchReporter implements Reporter {
  /**
   * Tells Playwright that it needs no terminal output of its own.
   */
  printsToStdio = () => true

  onStdOut(chunk: string | Buffer) {
    process.stdout.write(chunk)
  }

  onStdErr(chunk: string | Buffer) {
    process.stderr.write(chunk)
  }

  onError({ message }: TestError) {
    console.error(message)
  }

  onTestEnd({ title }: TestCase, { errors }: TestResult) {
    for (const { message } of errors) console.error(`${title}: ${message}`)
  }
}
