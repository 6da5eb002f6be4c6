import { spawn } from 'node:child_process'
import { existsSync, renameSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { resolve } from 'node:path'

import { buildFolder } from './buildFolder.mjs'
import { inTurn } from './inTurn.mjs'
import { leave } from './leave.mjs'
import { readPorts, takePorts } from './ports.mjs'
import { installPackages, root, runTool } from './prepare.mjs'

const isDevelopment = process.argv.includes('--dev')
const ports = readPorts()

/** Builds into a temporary folder and swaps it in at the end, as another service may use the old build. */
async function build() {
  const built = resolve(root, buildFolder)
  const fresh = `${built}-${ports.port}`
  const former = `${fresh}-former`
  // Other starts and tests may build at the same time, into folders of their own.
  const options = ['--logLevel=warn', `--outDir=${fresh}`, '--emptyOutDir', '--bypass-lock']
  runTool('vite/bin/vite.js', 'build', ...options)
  await inTurn(() => {
    rmSync(former, { recursive: true, force: true })
    if (existsSync(built)) renameSync(built, former)
    renameSync(fresh, built)
    rmSync(former, { recursive: true, force: true })
  }).catch((error) => leave(`The build can't be replaced (${Object(error).message}).`))
}

// Take the ports first: a second start by mistake then fails before it installs or builds anything.
const application = createServer()
const identity = createServer()
await takePorts(ports, application, identity)
await installPackages()
if (!isDevelopment) await build()
application.close()
identity.close()

const service = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
  cwd: root,
  stdio: 'inherit',
  env: { ...process.env, ...(isDevelopment && { DEV: '1' }) },
})
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) {
  process.on(signal, () => service.kill(signal))
}
service.on('exit', (code) => process.exit(code ?? 1))
