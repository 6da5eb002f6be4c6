/** Names the tests that passed at their second try: each is a fault to find, not to get used to. */
export default class SecondTries {
  /** @param {import('vitest/node').TestCase} test */
  onTestCaseResult(test) {
    if (test.diagnostic()?.flaky)
      console.log(`Second try: ${test.module.relativeModuleId}, ${test.fullName}`)
  }
}
