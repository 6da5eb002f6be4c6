// Runs before everything else, so its syntax must also work in very old versions of Node.js.
const range = require('../package.json').engines.node

/** @param {string} version */
function read(version) {
  const numbers = version.replace(/^\D+/, '').split('.')
  return { major: Number(numbers[0]), minor: Number(numbers[1] || 0) }
}

const own = read(process.versions.node)

/**
 * Knows "^20.19", which ends with that major version, and ">=24".
 * @param {string} part
 */
function includesOwn(part) {
  const needed = read(part)
  if (own.major === needed.major) return own.minor >= needed.minor
  return part[0] === '>' && own.major > needed.major
}

if (!range.split(' || ').some(includesOwn)) {
  console.error('Palvano needs Node.js ' + range + ', and this is ' + process.versions.node + '.')
  process.exit(1)
}
