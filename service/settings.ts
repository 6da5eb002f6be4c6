/*
 * Ports come from a shared tool and the rest from environment variables, read anew at each call.
 * Flags need exactly `1`, and an empty `DATA_DIR` or `COMPRESSION` counts as missing.
 */
import { join } from 'node:path'

import { readPorts } from '../tools/ports.mjs'

export interface Settings {
  port: number
  identityPort: number
  dataFolder: string
  hasControl: boolean
  isDevelopment: boolean
  /** The Brotli quality of the application's files, from 0 to 11. */
  compression: number
}

export function readSettings(): Settings {
  const { port, identityPort } = readPorts()
  return {
    port,
    identityPort,
    dataFolder: process.env.DATA_DIR || join('.data', String(port)),
    hasControl: process.env.CONTROL === '1',
    isDevelopment: process.env.DEV === '1',
    compression: Number(process.env.COMPRESSION || 11),
  }
}
