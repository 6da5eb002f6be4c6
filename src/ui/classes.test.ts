/*
 * Checks that merging knows the project's own shadow, text and press classes besides the standard
 * ones.
 */
import { expect, test } from 'vitest'

import { mergeClasses } from './classes'

// In the last row `lg:h-10` stays, because a class with a breakpoint doesn't conflict with one
// without.
test.each([
  ['press-lg bg-accent', 'press-sm', 'bg-accent press-sm'],
  ['shadow-hard-lg', 'shadow-none', 'shadow-none'],
  ['shadow-sm', 'shadow-hard-md shadow-accent', 'shadow-hard-md shadow-accent'],
  ['text-2xs text-ink', 'text-sm', 'text-ink text-sm'],
  ['h-12 lg:h-10', 'h-9', 'lg:h-10 h-9'],
])('%s with %s gives %s', (own, given, merged) => {
  expect(mergeClasses(own, given)).toBe(merged)
})
