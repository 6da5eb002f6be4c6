import { installPackages, run, runTool } from './prepare.mjs'

installPackages()
runTool('vite/bin/vite.js', 'build', '--logLevel=warn')
run(process.execPath, ['--import', 'tsx', 'tools/measure/run.ts'])
