import { readdirSync, readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'

import { root } from './prepare.mjs'

const PACKAGE = /[^\0]*node_modules\/(?:@[^/]+\/)?[^/]+/
/** The banner with the library's name, which minified stylesheets keep. */
const BANNER = /(?<=\/\*! )\S+(?= v\d)/g

/** Folders of all packages with files in the build. @type {Set<string>} */
const shipped = new Set()

/** @param {import('vite').Rolldown.OutputAsset | import('vite').Rolldown.OutputChunk} file */
function listSources(file) {
  if (file.type === 'chunk') return file.moduleIds
  const makers = file.fileName.endsWith('.css') ? String(file.source).match(BANNER) : []
  return [...file.originalFileNames, ...(makers ?? []).map((name) => `node_modules/${name}`)]
}

/**
 * Records the packages used in a build. Vite's own license list lacks workers, fonts and styles.
 * @returns {import('vite').Plugin}
 */
export const notePackages = () => ({
  name: 'note-packages',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const source of Object.values(bundle).flatMap(listSources)) {
        const [folder] = PACKAGE.exec(source) ?? []
        if (folder) shipped.add(resolve(root, folder))
      }
    },
  },
})

/** @param {string} folder */
function readPackage(folder) {
  const files = readdirSync(folder)
  const read = (/** @type {RegExp} */ name) => {
    const file = files.find((entry) => name.test(entry))
    return file ? readFileSync(join(folder, file), 'utf8').trim() : ''
  }
  const { name, version, license } = JSON.parse(read(/^package\.json$/))
  // Some packages list the licenses of bundled third-party code in their readme.
  const [others = ''] = /^## Licenses\n[^]*?(?=\n## |$(?![^]))/m.exec(read(/^readme\.md$/i)) ?? []
  return {
    title: `${name} ${version}`,
    license: String(license),
    terms: read(/^(licen[cs]e|copying)/i),
    notices: [read(/^notice/i), others],
  }
}

/**
 * Writes the data for the licenses page. Packages with the same text are grouped.
 * @type {import('vite').Plugin}
 */
export const writeLicenses = {
  name: 'write-licenses',
  apply: 'build',
  writeBundle: {
    order: 'post',
    sequential: true, // after all other builds
    async handler({ dir = '' }) {
      const packages = [...shipped].map(readPackage)
      packages.sort((one, other) => one.title.localeCompare(other.title, 'en'))
      // Used for packages without a license file; it is the blank form, without a copyright holder.
      const apache = packages.find(({ terms }) => terms.includes('Copyright [yyyy]'))?.terms
      /** @type {Map<string, { packages: Set<string>, license: string, text: string }>} */
      const groups = new Map()
      for (const { title, license, terms, notices } of packages) {
        const ownTerms = terms || (license === 'Apache-2.0' && apache)
        const text = [ownTerms, ...notices].filter(Boolean).join('\n\n')
        const group = groups.get(license + text) ?? { packages: new Set(), license, text }
        group.packages.add(title)
        groups.set(license + text, group)
      }
      const list = [...groups.values()].map((group) => ({
        ...group,
        packages: [...group.packages],
      }))
      await writeFile(join(dir, 'licenses.json'), JSON.stringify(list))
    },
  },
}
