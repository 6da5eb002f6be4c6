/*
 * Keeps uploaded files on the disk, each under its storage key. `openFolder` sets the folder that
 * the other functions share, so it has to run first.
 */
import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const SEED_FILES = fileURLToPath(new URL('../files', import.meta.url))

let folder = ''

export function openFolder(dataFolder: string): string {
  folder = join(dataFolder, 'storage')
  mkdirSync(folder, { recursive: true })
  return folder
}

export function removeFiles(): void {
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder)
}

export function storeFile(key: string, content: ArrayBuffer): void {
  const path = join(folder, key)
  // Keys contain a folder, as in `image/….png`, which may not exist yet.
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, Buffer.from(content))
}

export const removeFile = (key: string): void => rmSync(join(folder, key), { force: true })

/** The file's path on the disk; undefined for an unknown key. */
export function findFile(key: string): string | undefined {
  // Uploaded files come first and hide a seed file with the same key.
  return [folder, SEED_FILES].map((place) => join(place, key)).find((path) => existsSync(path))
}
