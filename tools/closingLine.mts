import type {Reporter, TestModule} from 'vitest/node'

// A reporter that prints a one-line summary at the very end: on exit, after the output of all other reporters.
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
