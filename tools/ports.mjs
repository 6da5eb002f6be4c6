import { leave } from './leave.mjs'

/**
 * @param {string} name
 * @param {number} fallback
 */
function readPort(name, fallback) {
  const port = Number(process.env[name] || fallback)
  if (Number.isInteger(port) && port > 0 && port < 65536) return port
  return leave(`${name} must be a number from 1 to 65535, not "${process.env[name]}".`)
}

/** The identity server's default port depends on PORT, so that a second service needs only another PORT. */
export function readPorts() {
  const port = readPort('PORT', 8080)
  const identityPort = readPort('IDENTITY_PORT', port > 55_535 ? port - 10_000 : port + 10_000)
  if (identityPort === port) leave(`PORT and IDENTITY_PORT must differ: both are ${port}.`)
  return { port, identityPort }
}

/**
 * @param {import('node:net').Server} server
 * @param {number} port
 * @param {string} name
 */
async function takePort(server, port, name) {
  await new Promise((resolve, reject) => {
    server.once('error', reject).listen(port, '127.0.0.1', () => resolve(undefined))
  }).catch((error) => {
    const isUsed = error.code === 'EADDRINUSE'
    const reason = isUsed
      ? 'is in use, perhaps by a Palvano that runs already'
      : `can't be used (${error.message})`
    leave(`Port ${port} ${reason}: name another one in ${name}.`)
  })
}

/**
 * Listens on both ports before the build and the data are touched, so that a second start by mistake fails
 * without damage.
 * @param {ReturnType<typeof readPorts>} ports
 * @param {import('node:net').Server} application
 * @param {import('node:net').Server} identity
 */
export async function takePorts({ port, identityPort }, application, identity) {
  await takePort(application, port, 'PORT')
  await takePort(identity, identityPort, 'IDENTITY_PORT')
}
