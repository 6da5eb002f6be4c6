import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'

import { readPorts } from './ports.mjs'

const FOLDER = fileURLToPath(new URL('..', import.meta.url))

/** Milliseconds until a start says what it waits for, and until it waits no longer. */
const PATIENCE = 5000
const LIMIT = 600_000

/** Each folder has its own port, between those of the tests' services and those for outgoing connections. */
function findPort() {
  const own = Object.values(readPorts())
  let port = 32_000 + (createHash('sha256').update(FOLDER).digest().readUInt16BE() % 768)
  while (own.includes(port)) port++
  return port
}

/**
 * Whoever listens on the port has the turn: the system frees it however the process ends.
 * @param {number} port
 */
async function takeTurn(port) {
  const start = Date.now()
  let isTold = false
  while (Date.now() - start < LIMIT) {
    const turn = createServer()
    try {
      await once(turn.listen(port, '127.0.0.1'), 'listening')
      return turn
    } catch (error) {
      if (Object(error).code !== 'EADDRINUSE') return null // a port that the system keeps for itself
    }
    if (!isTold && Date.now() - start > PATIENCE) {
      console.log(`Waiting for another start or test in this folder, which holds port ${port}`)
      isTold = true
    }
    await wait(200)
  }
  return null
}

/**
 * Changes what all starts and tests in this folder share: the packages and the finished build. If several
 * run at once, one waits for the other.
 * @param {() => void} change
 */
export async function inTurn(change) {
  const turn = await takeTurn(findPort())
  try {
    change()
  } finally {
    turn?.close()
  }
}
