/*
 * Builds the app into a folder of its own, measures that output, then starts the TypeScript
 * measurements through tsx.
 */
import { measureRelease } from './measure/release.mjs'
import { installPackages, run, runTool } from './prepare.mjs'

const folder = 'dist-measure'
process.env.BUILD_FOLDER = folder
await installPackages()
runTool('vite/bin/vite.js', 'build', '--logLevel=warn')
measureRelease(folder)
run(process.execPath, ['--import', 'tsx', 'tools/measure/run.ts'])
