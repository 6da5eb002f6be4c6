import { basename, extname } from 'node:path'

import { normalizePath } from 'vite'

import { root } from './prepare.mjs'

/** @typedef {import('vite').Rolldown.ChunkingContext} Context */

const NAMES = /(?:import|export)\s*\{([^}]*)\}\s*from\s*["']([^"']*)/g

const toWord = (/** @type {string} */ name) => name.toLowerCase().replaceAll(/[^a-z\d]/g, '')

const findSource = (/** @type {string} */ file) => normalizePath(`${root}/src/app/${file}`)

const toFileWord = (/** @type {string} */ path) => toWord(basename(path, extname(path)))

/** @type {Map<string, Map<string, string>>} */
const indexes = new Map()

/**
 * Maps the names exported by a library's index to their modules; an icon has several names.
 * @param {Context} context
 * @param {string} id
 */
function readIndex(context, id) {
  const known = indexes.get(id)
  if (known) return known
  const { importedIds = [], code } = context.getModuleInfo(id) ?? {}
  const modules = new Map(importedIds.map((part) => [toFileWord(part), part]))
  for (const [, names = '', path = ''] of (code ?? '').matchAll(NAMES)) {
    const module = modules.get(toFileWord(path))
    if (!module) continue
    for (const name of names.split(',')) modules.set(toWord(name.replace(/.* as /s, '')), module)
  }
  indexes.set(id, modules)
  return modules
}

const DECLARATION = /^(const|let|var|function|class)\b/m

/** @param {import('vite').Rolldown.ModuleInfo | null} module */
const isIndex = (module) =>
  module !== null &&
  module.id.includes('node_modules') &&
  module.importedIds.length > 12 &&
  !DECLARATION.test(module.code ?? '')

/**
 * The modules that a module needs. From a library's index, which imports everything, only the modules with
 * imported names count.
 * @param {Context} context
 * @param {string} id
 */
function findImports(context, id) {
  const { importedIds = [], code } = context.getModuleInfo(id) ?? {}
  const names = [...(code ?? '').matchAll(NAMES)].flatMap(([, list = '']) =>
    list.split(',').map((name) => toWord(name.replace(/ as .*/s, ''))),
  )
  return importedIds.flatMap((imported) => {
    if (!isIndex(context.getModuleInfo(imported))) return [imported]
    const modules = readIndex(context, imported)
    return names.flatMap((name) => modules.get(name) ?? [])
  })
}

/**
 * @param {Context} context
 * @param {string[]} files
 */
function findAllImports(context, files) {
  const modules = new Set(files) // items added inside the loop are visited too
  for (const id of modules) for (const imported of findImports(context, id)) modules.add(imported)
  return modules
}

/**
 * Finds the pages with these names, or all of them, that a module of `app/routes` loads.
 * @param {Context} context
 * @param {string} area
 * @param {string[]} names
 */
function findPages(context, area, ...names) {
  const pages = context.getModuleInfo(findSource(`routes/${area}.ts`))?.dynamicallyImportedIds ?? []
  const found = names.map((name) => pages.find((id) => basename(id, '.vue') === name))
  if (found.includes(undefined)) throw new Error(`${area} lacks one of ${names.join()}`)
  return names.length > 0 ? found.filter((id) => id !== undefined) : pages
}

const JOIN_STEPS = '../onboarding/join/steps.ts'

/** @param {Context} context */
function findUsers(context) {
  const signedIn = ['signedInWork.ts', 'ApplicationToaster.vue'].map(findSource)
  const starts = {
    client: [...findPages(context, 'clientModules', 'ClientLayout', 'ClientHomePage'), ...signedIn],
    trainer: [...findPages(context, 'trainerModules', 'AppLayout', 'DashboardPage'), ...signedIn],
  }
  // Pages that need only a part of the start files; each part is a file of its own, so that they don't load
  // the rest. A module needed by several of them goes to the first in this order, the most size-critical.
  const others = {
    welcome: findPages(context, 'public', 'LandingPage'),
    legal: findPages(context, 'publicModules', 'LegalDocumentPage'),
    signUp: [
      ...findPages(context, 'publicModules', 'OnboardingPage', 'InvitationPage'),
      ...(context.getModuleInfo(findSource(JOIN_STEPS))?.dynamicallyImportedIds ?? []),
    ],
    recovery: [findSource('recovery/runtime.ts')],
    publicPages: findPages(context, 'publicModules'),
    join: findPages(context, 'publicModules', 'OnboardingPage'),
    invite: findPages(context, 'publicModules', 'InvitationPage'),
  }
  const users = Object.entries({ ...starts, ...others }).map(([name, files]) => ({
    name,
    modules: findAllImports(context, files),
  }))
  return (/** @type {string} */ id) => {
    const names = users.filter(({ modules }) => modules.has(id)).map(({ name }) => name)
    if (names.some((name) => name in starts)) {
      const other = Object.keys(others).find((name) => names.includes(name))
      return other ? `client-trainer-${other}` : names.join('-')
    }
    if (!names.includes('signUp') || names.includes('welcome')) return null
    // Separate files, so that pages that need only the small parts don't load the large ones.
    if (id.includes('/icons/')) return 'sign-up-icons'
    if (names.includes('legal')) return 'legal-sign-up'
    const isShared = names.includes('join') && names.includes('invite')
    return isShared && id.includes('/onboarding/') ? 'sign-up' : null
  }
}

/** @type {ReturnType<typeof findUsers> | undefined} */
let nameUsers

/**
 * Groups modules used by the same start pages into one file: these pages need hundreds of small modules, and
 * each file costs a phone some milliseconds.
 * @type {import('vite').Rolldown.CodeSplittingGroup[]}
 */
export const startFiles = [
  {
    name: 'main',
    tags: ['$initial'],
    test: (id) => !id.endsWith('/core/legalSettings.ts'), // not used by the first script itself
    priority: 1,
    includeDependenciesRecursively: false,
  },
  {
    debugName: 'start pages',
    name(id, context) {
      nameUsers ??= findUsers(context)
      return nameUsers(id)
    },
    includeDependenciesRecursively: false,
  },
]

/**
 * Marks files whose functions mostly run at the start. Browsers that support the mark compile them in the
 * background while the file is loading, instead of one by one when they are called.
 * @type {import('vite').Plugin}
 */
export const compileStartFilesAhead = {
  name: 'compile-start-files-ahead',
  enforce: 'post',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk') continue
        if (!file.isEntry && !/^(client|trainer)\b/.test(file.name)) continue
        file.code = `//# allFunctionsCalledOnLoad\n${file.code}` // only valid in the first line
      }
    },
  },
}
