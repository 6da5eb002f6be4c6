/*
 * Parses a script and lists the globals and static members that at least one of the oldest
 * browsers lacks. The walk hands each node on with its parent and the part it fills there, looks
 * names up in the compatibility data, and sorts them into used and asked for. The two sets are
 * compared only at the end, so a check may come before or after the use.
 */
import { createRequire } from 'node:module'

import type {
  BrowserName,
  CompatStatement,
  Identifier,
  SupportStatement,
} from '@mdn/browser-compat-data'
import { parseAst } from 'vite'

const { api, javascript } = createRequire(import.meta.url)('@mdn/browser-compat-data')

/** The oldest supported browsers, as in the README. */
const OLDEST = {
  chrome: 111,
  chrome_android: 111,
  firefox: 128,
  firefox_android: 128,
  safari: 16.4,
  safari_ios: 16.4,
}

function isThereIn(support: SupportStatement | undefined, version: number): boolean {
  const toNumber = (text: unknown, otherwise: number): number =>
    typeof text === 'string' ? Number.parseFloat(text.replace('≤', '')) : otherwise
  // A browser without data gives an empty list and so counts as lacking the feature. Values that
  // aren't strings become Infinity, and "preview" becomes NaN, which fails the comparison. Added
  // in "≤110" and never removed gives 110 <= 111 < Infinity, so Chrome 111 has it.
  return [support ?? []].flat().some(({ version_added: from, version_removed: to, flags }) => {
    const isSince = toNumber(from, Infinity) <= version
    return isSince && version < toNumber(to, Infinity) && !flags
  })
}

const isNewer = (compat: CompatStatement | undefined): boolean =>
  compat !== undefined &&
  Object.entries(OLDEST).some(
    ([browser, version]) => !isThereIn(compat.support[browser as BrowserName], version),
  )

/**
 * Looks at own properties only, or names such as `constructor` would be found on the prototype.
 */
const ownEntry = (table: Identifier | undefined, name: string): Identifier | undefined =>
  table && Object.hasOwn(table, name) ? table[name] : undefined

/** Browser support of a global or one of its members. */
function findCompat(name: string, member?: string): CompatStatement | undefined {
  const builtin = ownEntry(javascript.builtins, name)
  const type = ownEntry(api, name)
  // The data marks static members of web interfaces with a suffix: `URL.canParse` is under
  // `canParse_static`.
  const entry = member
    ? (ownEntry(builtin, member) ?? ownEntry(type, `${member}_static`))
    : (builtin ?? type ?? ownEntry(api.Window, name))
  return entry?.['__compat']
}

interface Node {
  type: string
  [part: string]: unknown
}

const isNode = (value: unknown): value is Node =>
  typeof value === 'object' && value !== null && 'type' in value

/** A check whether the function exists, such as `typeof name`. */
const isQuestion = ({ type, operator }: Node, part: string): boolean =>
  operator === 'typeof' || part === 'test' || (type === 'LogicalExpression' && part === 'left')

/** Globals and their members in the script that the oldest browsers lack. */
export function listNewerFunctions(script: string): string[] {
  const used = new Set<string>()
  const askedFor = new Set<string>()

  function visit(node: Node, parent: Node, part: string): void {
    const { type, object, property, computed, left } = node
    let name = ''
    if (type === 'Identifier') {
      // In `a.b` and `{ b: 1 }`, `b` is just a name, but in `a[b]` it refers to a variable.
      const isName = !parent.computed && ['property', 'key'].includes(part)
      if (!isName && isNewer(findCompat(String(node.name)))) name = String(node.name)
    } else if (type === 'MemberExpression' && isNode(object) && isNode(property) && !computed) {
      const isNewerPart = isNewer(findCompat(String(object.name), String(property.name)))
      if (isNewerPart) name = `${object.name}.${property.name}`
    }
    // A global counts wherever it stands, a member only where it is called.
    if (name && isQuestion(parent, part)) askedFor.add(name)
    else if (name && (type === 'Identifier' || part === 'callee')) used.add(name)
    // a check such as `'name' in window`
    if (node.operator === 'in' && isNode(left)) {
      // Cuts the quotes off the source text, so `'name'` becomes `name`.
      askedFor.add(script.slice(Number(left.start) + 1, Number(left.end) - 1))
    }
    // Array elements get the key of their array as their part, such as `arguments`.
    for (const [part, value] of Object.entries(node)) {
      for (const child of [value].flat()) if (isNode(child)) visit(child, node, part)
    }
  }

  const program: unknown = parseAst(script)
  if (isNode(program)) visit(program, program, '')
  // One check anywhere exempts the name in the whole script.
  return [...used].filter((name) => !askedFor.has(name)).sort()
}
