/*
 * Reads the file at the path given to the thread and posts its parsed content to the parent.
 */
import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'

import { refuseBomb } from './bombs'
import { parseSpreadsheet } from './parse'

const file = readFileSync(String(workerData))
// Has to come before the parsing, which unpacks the archive.
refuseBomb(file)
// oxlint-disable-next-line unicorn/require-post-message-target-origin -- a thread has no origin
parentPort?.postMessage(parseSpreadsheet(file))
