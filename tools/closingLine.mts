import type {Reporter, TestModule} from 'vitest/node'

// Closes the log with one plain line. It is written when the process exits, after every other reporter.
export default class ClosingLine implements Reporter {
  onTestRunEnd(modules: readonly TestModule[], unhandled: readonly unknown[]): void {
    const count = {passed: 0, failed: unhandled.length, skipped: 0, pending: 0}
    for (const module of modules) {
      for (const test of module.children.allTests()) count[test.result().state]++
      if (module.errors().length > 0) count.failed++
    }
    const skipped = count.skipped + count.pending
    process.on('exit', () => console.log(`${count.passed} passed, ${count.failed} failed${skipped ? `, ${skipped} skipped` : ''}`))
  }
}
