import { register } from 'tsx/esm/api'

register() // workers of Node.js 20 don't inherit the loader
await import('./parseFile')
