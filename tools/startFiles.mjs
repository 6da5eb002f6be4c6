import { basename, extname } from 'node:path'
import { fileURLToPath } from 'node:url'

/** @typedef {import('vite').Rolldown.ChunkingContext} Context */

const NAMES = /(?:import|export)\s*\{([^}]*)\}\s*from\s*["']([^"']*)/g

const toWord = (/** @type {string} */ name) => name.toLowerCase().replaceAll(/[^a-z\d]/g, '')

const findSource = (/** @type {string} */ file) =>
  fileURLToPath(new URL(`../src/app/${file}`, import.meta.url))

const toFileWord = (/** @type {string} */ path) => toWord(basename(path, extname(path)))

/** @type {Map<string, Map<string, string>>} */
const indexes = new Map()

/**
 * The modules behind the names that a library's index exports. An icon has several names.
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
 * The index of a library imports all of it: there, only what is named like something imported counts.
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
  const modules = new Set(files) // grows while it is walked through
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
  // They want a part of that, and should not load the rest. What several of them want lies with the
  // first, which has least to spare.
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
    // In files of their own, small parts weigh half of what they come in.
    if (id.includes('/icons/')) return 'sign-up-icons'
    if (names.includes('legal')) return 'legal-sign-up'
    const isShared = names.includes('join') && names.includes('invite')
    return isShared && id.includes('/onboarding/') ? 'sign-up' : null
  }
}

/** @type {ReturnType<typeof findUsers> | undefined} */
let nameUsers

/**
 * Signed-in people begin with hundreds of small modules, and each file costs a phone some milliseconds.
 * So one file holds all that the same pages use.
 * @type {import('vite').Rolldown.CodeSplittingGroup[]}
 */
export const startFiles = [
  {
    name: 'main',
    tags: ['$initial'],
    test: (id) => !id.endsWith('/core/legalSettings.ts'), // which it only hands on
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
 * Most functions of these files run at once. Browsers that know this mark compile them while the file
 * arrives, beside the page, not one after the other when they are called.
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
        file.code = `//# allFunctionsCalledOnLoad\n${file.code}` // counts only as the first line
      }
    },
  },
}
