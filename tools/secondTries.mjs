/** Lists tests that passed only on their second try, so that their cause is looked for. */
export default class SecondTries {
  /** @param {import('vitest/node').TestCase} test */
  onTestCaseResult(test) {
    if (test.diagnostic()?.flaky)
      console.log(`Second try: ${test.module.relativeModuleId}, ${test.fullName}`)
  }
}
