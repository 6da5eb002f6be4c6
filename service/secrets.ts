import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'

/** Reads a secret created at the first start, so that tokens and cookies stay valid after a restart. */
export function keepSecret(file: string, create: () => string): string {
  if (!existsSync(file)) {
    // Written under another name first, since a crash could leave an incomplete file.
    writeFileSync(`${file}.new`, create(), { mode: 0o600 })
    renameSync(`${file}.new`, file)
  }
  return readFileSync(file, 'utf8')
}
