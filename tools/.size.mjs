/*
 * Prints the length of the launch answer, its number of clients and the sizes of up to eight.
 */
import { session } from './.api.mjs'
const s = await session('trainer@palvano.test')
const r = await s.get('workout-launch')
const t = await r.text()
const l = JSON.parse(t)
console.log(t.length, l.clients.length, l.clients.map(c=>[c.clientName, JSON.stringify(c.program).length, JSON.stringify(c.resultsByDay).length].join()).slice(0,8))
process.exit()
