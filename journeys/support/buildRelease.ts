import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

import { build } from 'vite'

const root = fileURLToPath(new URL('../..', import.meta.url))

interface ReleaseOptions {
  /** A date in the legal documents, by which releases can be told apart. */
  editionDate?: string
  /** Changes the names of all scripts, as a new version of the framework would. */
  isAllNew?: boolean
  /** Code that runs before the application. */
  firstCode?: string
}

/** Builds the application as a later release, in a folder of its own. */
export async function buildRelease(options: ReleaseOptions = {}): Promise<string> {
  const { editionDate = '2 декабря 2026 г.', isAllNew = false, firstCode = '' } = options
  const folder = await mkdtemp(join(tmpdir(), 'palvano-release-'))
  const names = `assets/later-[hash:7].js`
  await build({
    root,
    mode: 'production',
    logLevel: 'error', // a release that is broken on purpose causes warnings
    define: { 'import.meta.env.VITE_LEGAL_EDITION_DATE': JSON.stringify(editionDate) },
    plugins: [
      {
        name: 'first code',
        transform: (code, id) => (id.endsWith('/src/main.ts') ? firstCode + code : undefined),
      },
    ],
    build: {
      outDir: folder,
      emptyOutDir: true,
      rolldownOptions: isAllNew ? { output: { chunkFileNames: names, entryFileNames: names } } : {},
    },
  })
  return folder
}
