import * as z from 'zod'

const wholeNumber = z.coerce.number('Номер страницы — целое число от 1').int().min(1)

/** The schema of a list's page parameters. Larger page sizes are reduced to `largestSize`. */
export function paging(usualSize: number, largestSize = 100) {
  return {
    page: wholeNumber.default(1),
    pageSize: wholeNumber.transform((size) => Math.min(size, largestSize)).default(usualSize),
  }
}

export function takePage<T>(
  rows: readonly T[],
  { page, pageSize }: { page: number; pageSize: number },
): T[] {
  return rows.slice((page - 1) * pageSize, page * pageSize)
}
