import { measureRelease } from './measure/release.mjs'
import { installPackages, run, runTool } from './prepare.mjs'

installPackages()
runTool('vite/bin/vite.js', 'build', '--logLevel=warn')
measureRelease()
run(process.execPath, ['--import', 'tsx', 'tools/measure/run.ts'])
