import { dirname, join, relative, sep } from 'node:path'

import { root } from '../prepare.mjs'

/** Rooms below the features, from the top; each may use those behind it. */
const FLOORS = ['media', 'identity', 'ui', 'domain', 'core']

const isTest = (/** @type {string} */ path) => /\.(test|fixture)\.ts$/.test(path)

/**
 * Where an import leads, as folders and name below the project.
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
  const floor = FLOORS.indexOf(room)
  const targetFloor = FLOORS.indexOf(targetRoom)
  const isFeature = targetFloor === -1
  if (/Page(\.vue)?$/.test(rest.at(-1) ?? '') && targetRoom !== 'ui') {
    return file.startsWith(join('src', 'app', 'routes')) ? undefined : 'only routes import pages'
  }
  if (room === 'app' || room === 'testing') return undefined
  if (floor !== -1 && targetFloor <= floor) {
    return `src/${room} may import ${['itself', ...FLOORS.slice(floor + 1)].join(', ')} only`
  }
  if (isFeature && rest.length !== 1) return `use src/${targetRoom} through the files at its top`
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
