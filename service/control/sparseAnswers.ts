/*
 * Rewrites successful answers on their way out, so that clients meet absent fields, nulls, long
 * fractions, shuffled lists and answers without a body. The middleware lets the handler finish,
 * then either empties the answer or parses its JSON, passes it through `makeMeagre` and puts a new
 * response in place. `makeMeagre` walks the content recursively and thins out records with
 * `leaveOut` on the way down. The counter `turn` is shared by all requests and seeds the
 * shuffling, so the same requests in the same order get the same order of items.
 */
import { randomUUID } from 'node:crypto'

import type { MiddlewareHandler } from 'hono'

import { isFileAddress } from '../api/request'
import { createRandom, type Random } from '../seeds/random'
import { OPTIONAL_FIELDS } from './optionalFields'

type Fields = Record<string, unknown>

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const isNothing = (value: unknown): boolean =>
  value === null || (Array.isArray(value) && value.length === 0)

/** Lists without a promised order; so are those whose records tell their place themselves. */
const LOOSE = /\/(photos|results|day-results|program-days-status|pose-templates)$|\/my\/program$/
const PLACES = ['order', 'displayOrder', 'sortOrder', 'setNumber']

/** Computed nutrients. Nobody has entered them, so nobody has rounded them. */
const NUTRIENTS = ['macros', 'totals']
const FIGURES = ['kgPerWeek', 'weeklyChange', 'averageWeight']
const FRACTION = 1 / 30

const addFraction = (value: unknown): unknown =>
  typeof value === 'number' && value !== 0 ? value + FRACTION : value

/**
 * The marks are looked up in the untouched record, so a field dropped by one rule can't stop a
 * later rule from matching. `absentIfEmpty` reads the copy instead, so it also drops a field that
 * was just set to null.
 */
function leaveOut(record: Fields): Fields {
  const thin = { ...record }
  for (const { marks, strange, absent = [], empty = [], absentIfEmpty = [] } of OPTIONAL_FIELDS) {
    const isIt = marks.every((mark) => mark in record) && !(strange && strange in record)
    if (!isIt) continue
    for (const name of empty) if (name in thin) thin[name] = null
    for (const name of absent) delete thin[name]
    for (const name of absentIfEmpty) if (isNothing(thin[name])) delete thin[name]
  }
  return thin
}

/**
 * Places are drawn before sorting, because a comparator that draws random numbers would contradict
 * itself between calls.
 */
const shuffle = (list: unknown[], random: Random): unknown[] =>
  list
    .map((item) => ({ item, place: random.next() }))
    .sort((a, b) => a.place - b.place)
    .map(({ item }) => item)

function makeMeagre(value: unknown, random: Random, name = ''): unknown {
  if (typeof value === 'string') {
    if (!isFileAddress(value)) return value
    const address = new URL(value)
    address.searchParams.set('signed', randomUUID())
    return address.href
  }
  // Zero and non-numbers stay as they are, while 82 becomes 82.0333…
  if (FIGURES.includes(name)) return addFraction(value)
  if (Array.isArray(value)) {
    const list = value.map((item) => makeMeagre(item, random))
    // Looks at the original first item, since `leaveOut` may have removed the place field from the
    // thinned one.
    const tellsPlace = isRecord(value[0]) && PLACES.some((place) => place in value[0])
    return tellsPlace ? shuffle(list, random) : list
  }
  if (!isRecord(value)) return value
  // `name` is the field that holds this record. Directly under `macros` or `totals` the numbers
  // get a fraction and the walk goes no deeper.
  const fields = Object.entries(leaveOut(value)).map(([field, content]) => [
    field,
    NUTRIENTS.includes(name) ? addFraction(content) : makeMeagre(content, random, field),
  ])
  return Object.fromEntries(fields)
}

let turn = 0

/** Makes the API's answers as meagre as its contract allows, while `isWanted`. */
export const sparseAnswers =
  (isWanted: () => boolean): MiddlewareHandler =>
  async (context, next) => {
    await next()
    const { res } = context
    if (!isWanted() || !res.ok) return
    const headers = new Headers(res.headers)
    const answerNothing = (status: number): void => {
      headers.delete('Content-Type')
      headers.delete('Content-Length')
      if (status !== 204) headers.set('Transfer-Encoding', 'chunked')
      // Hono copies headers from the response it still holds to the next one. Without this reset
      // the deleted Content-Length would come back.
      context.res = undefined
      context.res = new Response(null, { status, headers })
    }
    // The two ways of saying "nothing" are swapped: a 204 turns into a 200 without a body, and an
    // empty list below turns into a 204.
    if (res.status === 204) return answerNothing(200)
    if (!res.headers.get('Content-Type')?.includes('json')) return
    const content: unknown = await res.json()
    if (Array.isArray(content) && content.length === 0) return answerNothing(204)

    const random = createRandom((turn += 1))
    const answer = makeMeagre(content, random)
    const isLoose = Array.isArray(answer) && isRecord(answer[0]) && LOOSE.test(context.req.path)
    const text = JSON.stringify(isLoose ? shuffle(answer, random) : answer)
    context.res = undefined
    context.res = new Response(text, { status: res.status, headers })
  }
