/**
 * Ends the process with a sentence that says what to do, without a stack trace that would hide it.
 * @param {string} sentence
 * @returns {never}
 */
export function leave(sentence) {
  console.error(sentence)
  process.exit(1)
}
