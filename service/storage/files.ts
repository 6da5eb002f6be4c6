import { existsSync, mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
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

/** Where a stored file lies on the disk; undefined when nothing was stored under that key. */
export function findFile(key: string): string | undefined {
  return [folder, SEED_FILES].map((place) => join(place, key)).find((path) => existsSync(path))
}
