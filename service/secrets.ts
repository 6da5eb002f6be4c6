import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'

/** Reads what was made at the first start, so that tokens, cookies and permissions outlive a restart. */
export function keepSecret(file: string, create: () => string): string {
  if (!existsSync(file)) {
    // A process that ends here would leave half a file behind.
    writeFileSync(`${file}.new`, create(), { mode: 0o600 })
    renameSync(`${file}.new`, file)
  }
  return readFileSync(file, 'utf8')
}
