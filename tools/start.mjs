import { spawn } from 'node:child_process'

import { installPackages, root, runTool } from './prepare.mjs'

const isDevelopment = process.argv.includes('--dev')

installPackages()
if (!isDevelopment) runTool('vite/bin/vite.js', 'build', '--logLevel=warn')

const service = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
  cwd: root,
  stdio: 'inherit',
  env: { ...process.env, ...(isDevelopment && { DEV: '1' }) },
})
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) {
  process.on(signal, () => service.kill(signal))
}
service.on('exit', (code) => process.exit(code ?? 1))
