import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'

const FOLDER = fileURLToPath(new URL('../.data', import.meta.url))
const TURN = `${FOLDER}/turn`

/** Also true while the holder's id is being written: 0 stands for this process's own group. */
function isHeld() {
  try {
    return process.kill(Number(readFileSync(TURN, 'utf8')), 0)
  } catch (error) {
    return Object(error).code !== 'ESRCH'
  }
}

function takeTurn() {
  try {
    mkdirSync(FOLDER, { recursive: true })
    writeFileSync(TURN, String(process.pid), { flag: 'wx' })
    return true
  } catch (error) {
    if (Object(error).code !== 'EEXIST') throw error
    return false
  }
}

/**
 * Changes what all starts and tests in this folder share: the packages and the finished build. If several
 * run at once, one waits for the other.
 * @param {() => void} change
 */
export async function inTurn(change) {
  while (!takeTurn()) {
    if (isHeld()) await wait(200)
    else rmSync(TURN, { force: true }) // its holder was ended
  }
  try {
    change()
  } finally {
    rmSync(TURN, { force: true })
  }
}
