import { createHash } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join, sep } from 'node:path'

import { buildScript, serveScript } from './buildScript.mjs'

/**
 * Files that the service worker stores, so that the application works without a network. Left out: the logo
 * of the public page and the intro film, which only native shells use.
 */
const KEPT =
  /^(?:assets\/(?!.*\.mp4$)|brand\/(?!palvano-logo-128)|favicon\.svg$|index\.html$|offline\.html$)/
/** Modules used only in native shells, which contain all files themselves. */
const SHELLS = /\/app\/native\/|\/media\/devicePickers\.ts$/
/** Files above this size in bytes belong to single tools and are stored only after their first use. */
const LARGE = 500_000
const PLACE_OF_ID = '<meta name="palvano-build" content="" />'

const hash = (/** @type {import('node:crypto').BinaryLike[]} */ ...parts) => {
  const digest = createHash('sha256')
  for (const part of parts) digest.update(part)
  return digest.digest('hex').slice(0, 16)
}

/** @param {string} folder */
async function readFiles(folder) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const paths = entries
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name))
  return Promise.all(
    paths.sort().map(async (path) => {
      const content = await readFile(path)
      const name = path.slice(folder.length + 1).replaceAll(sep, '/')
      return { name, size: content.length, hash: hash(content) }
    }),
  )
}

/**
 * Adds the build id to the page, and writes the service worker and `release.json`, which names the published
 * release.
 * @type {import('vite').Plugin}
 */
export const writeRelease = {
  name: 'write-release',
  // In development, removes a service worker that an earlier `npm start` has left in the browser.
  configureServer: (server) => serveScript(server, '/sw.js', 'src/app/worker/withdrawn.ts'),
  writeBundle: {
    order: 'post',
    sequential: true, // after the security policy, which is stored with the pages
    async handler({ dir = '' }, bundle) {
      const [worker, files] = await Promise.all([
        buildScript('src/app/worker/worker.ts', this.environment.config.mode),
        readFiles(dir),
      ])
      const buildId = hash(worker, JSON.stringify(files))
      const page = join(dir, 'index.html')
      const html = await readFile(page, 'utf8')
      if (!html.includes(PLACE_OF_ID)) throw new Error('index.html has no place for the build id')
      await writeFile(page, html.replace(PLACE_OF_ID, PLACE_OF_ID.replace('""', `"${buildId}"`)))

      const kept = files.filter(({ name }) => {
        const part = bundle[name]
        const isForShells = part?.type === 'chunk' && SHELLS.test(part.facadeModuleId ?? '')
        return KEPT.test(name) && !isForShells
      })
      const toAddress = (/** @type {typeof files[number]} */ { name, hash }) => {
        if (name.startsWith('assets/')) return `/${name}`
        return `/${name}?${name === 'index.html' ? buildId : hash}`
      }
      const release = {
        buildId,
        files: kept.filter(({ size }) => size < LARGE).map(toAddress),
        largeFiles: kept.filter(({ size }) => size >= LARGE).map(toAddress),
      }
      await writeFile(join(dir, 'sw.js'), `const RELEASE=${JSON.stringify(release)};${worker}`)
      await writeFile(join(dir, 'release.json'), JSON.stringify({ buildId }))
    },
  },
}
