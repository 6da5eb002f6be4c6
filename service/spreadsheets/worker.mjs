import { register } from 'tsx/esm/api'

register() // a worker of Node.js 20 doesn't take it over
await import('./parseFile')
