import { dirname, join, relative, sep } from 'node:path'

import { root } from '../prepare.mjs'

/** Features in `src`, each listed above those that it imports. Insert new folders accordingly. */
const FEATURES = [
  'trainer-settings',
  'roster',
  'client-card',
  'intro-workout',
  'new-client',
  'home',
  'self-training',
  'workout',
  'client-drafts',
  'rest-timer',
  'programs',
  'exercises',
  'files',
  'progress',
  'dashboard',
  'onboarding',
  'checkins',
  'questionnaires',
  'measurements',
  'clients',
  'nutrition',
  'analytics',
  'search',
  'notifications',
  'announcements',
  'welcome',
  'settings',
  'push',
  'support',
  'legal',
  'runtime',
]

/** A folder may import only folders that come later in this list, which rules out import cycles. */
const ROOMS = [...FEATURES, 'media', 'identity', 'ui', 'domain', 'core']

const isTest = (/** @type {string} */ path) => /\.(test|fixture)\.ts$/.test(path)

/**
 * Resolves an import to path segments relative to the project's root.
 * @param {string} file
 * @param {string} specifier
 */
function locate(file, specifier) {
  if (specifier.startsWith('@/')) return ['src', ...specifier.slice(2).split('/')]
  if (!specifier.startsWith('.')) return []
  return join(dirname(file), specifier).split(sep)
}

/**
 * Why a file may not import another one; undefined when it may.
 * @param {string} file
 * @param {string} specifier
 */
function findFault(file, specifier) {
  const [house = '', room = ''] = file.split(sep)
  const [targetHouse, targetRoom = '', ...rest] = locate(file, specifier)
  if (targetHouse !== 'src') return undefined
  if (house === 'service') {
    return targetRoom === 'domain' ? undefined : 'the service shares nothing but src/domain'
  }
  if (house !== 'src' || room === targetRoom || room === 'main.ts') return undefined

  if (targetRoom === 'testing') return isTest(file) ? undefined : 'only tests import src/testing'
  if (targetRoom === 'app') return 'nothing below src/app imports it'
  if (/Page(\.vue)?$/.test(rest.at(-1) ?? '') && targetRoom !== 'ui') {
    return file.startsWith(join('src', 'app', 'routes')) ? undefined : 'only routes import pages'
  }
  if (room === 'app' || room === 'testing') return undefined
  const newRoom = [room, targetRoom].find((name) => !ROOMS.includes(name))
  if (newRoom) return `src/${newRoom} has no place in the row of tools/lint/directions.mjs yet`
  if (ROOMS.indexOf(targetRoom) < ROOMS.indexOf(room)) {
    return `src/${room} stands below src/${targetRoom}`
  }
  if (FEATURES.includes(targetRoom) && rest.length !== 1) {
    return `use src/${targetRoom} through the files at its top`
  }
  return undefined
}

/**
 * @typedef {{ type: string, value?: unknown }} Source
 * @typedef {{ filename: string, report: (problem: { node: Source, message: string }) => void }} File
 */

const directions = {
  /** @param {File} context */
  create({ filename, report }) {
    const file = relative(root, filename)
    /** @param {{ source: Source | null }} statement */
    const check = ({ source }) => {
      if (typeof source?.value !== 'string') return
      const fault = findFault(file, source.value)
      if (fault) report({ node: source, message: `Against the directions: ${fault}.` })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    }
  },
}

export default { meta: { name: 'house' }, rules: { directions } }
