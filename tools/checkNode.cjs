// Runs before everything else, so its syntax must also work in very old versions of Node.js.
const { engines } = require('../package.json')

const needed = engines.node.replace('>=', '')
const [major = 0, minor = 0] = needed.split('.').map(Number)
const [ownMajor = 0, ownMinor = 0] = process.versions.node.split('.').map(Number)
if (ownMajor < major || (ownMajor === major && ownMinor < minor)) {
  console.error(`Palvano needs Node.js ${needed} or newer, and this is ${process.versions.node}.`)
  process.exit(1)
}
