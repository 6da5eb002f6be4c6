import { cx } from 'class-variance-authority'
import type { ClassValue } from 'class-variance-authority/types'
import { extendTailwindMerge } from 'tailwind-merge'

const mergeTailwind = extendTailwindMerge<'press' | 'shadow-hard'>({
  extend: {
    theme: {
      text: ['2xs'],
      shadow: ['hard-sm', 'hard-md', 'hard-lg', 'up'],
    },
    classGroups: {
      press: ['frame', 'press-sm', 'press-md', 'press-lg'],
    },
  },
})

/** Joins class values; of two classes for the same property only the later one is kept. */
export function mergeClasses(...values: ClassValue[]): string {
  return mergeTailwind(cx(values))
}
