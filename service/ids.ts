import { createHash } from 'node:crypto'

export const digest = (text: string): Buffer => createHash('sha256').update(text).digest()

/** Derives an id from words: the same words give the same id, which prevents duplicates. */
export function idFor(...words: (string | number)[]): string {
  const hash = digest(words.join('/')).toString('hex')
  const version = `4${hash.slice(13, 16)}`
  const variant = `a${hash.slice(17, 20)}`
  return [hash.slice(0, 8), hash.slice(8, 12), version, variant, hash.slice(20, 32)].join('-')
}
