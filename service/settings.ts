import { join } from 'node:path'

export interface Settings {
  port: number
  identityPort: number
  dataFolder: string
  hasControl: boolean
  isDevelopment: boolean
  /** Of the application's files, from 0 to 11: a production server takes its time for that. */
  compression: number
}

function readPort(name: string, fallback: number): number {
  const port = Number(process.env[name] || fallback)
  if (Number.isInteger(port) && port > 0 && port < 65536) return port
  throw new Error(`${name} must be a port number, not "${process.env[name]}"`)
}

export function readSettings(): Settings {
  const port = readPort('PORT', 8080)
  return {
    port,
    identityPort: readPort('IDENTITY_PORT', 18080),
    dataFolder: process.env.DATA_DIR || join('.data', String(port)),
    hasControl: process.env.CONTROL === '1',
    isDevelopment: process.env.DEV === '1',
    compression: Number(process.env.COMPRESSION || 11),
  }
}
