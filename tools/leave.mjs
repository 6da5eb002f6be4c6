/**
 * Ends the process with one sentence that says what to do: a stack would hide it.
 * @param {string} sentence
 * @returns {never}
 */
export function leave(sentence) {
  console.error(sentence)
  process.exit(1)
}
