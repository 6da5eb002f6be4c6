import { Hono, type Context } from 'hono'
import { HTTPException } from 'hono/http-exception'
import * as z from 'zod'

import type { Account } from '../accounts/accounts'

export const unknownField = (names: readonly string[]): string =>
  `Неизвестное поле: ${names.join(', ')}`

/**
 * Default messages of failed validations: the library's Russian texts contain words such as "string".
 */
z.config({
  localeError(issue) {
    if (issue.code === 'unrecognized_keys') return unknownField(issue.keys)
    if (issue.input === undefined) return 'Обязательное поле'
    if (issue.code !== 'too_small' && issue.code !== 'too_big') return 'Неверное значение'
    const subject = ['number', 'int'].includes(issue.origin) ? 'Значение' : 'Длина'
    return issue.code === 'too_small'
      ? `${subject}: ${issue.inclusive ? 'не меньше' : 'больше'} ${issue.minimum}`
      : `${subject}: ${issue.inclusive ? 'не больше' : 'меньше'} ${issue.maximum}`
  },
})

export interface Env {
  Variables: {
    /** Set for requests that need a sign-in. */
    account: Account
    /** Names of the query parameters that were read so far. */
    readParameters?: readonly string[]
    isBodyRead?: boolean
  }
}

export type ApiContext = Context<Env>

export function createRoutes(): Hono<Env> {
  return new Hono<Env>()
}

type ProblemStatus =
  | 400
  | 401
  | 403
  | 404
  | 409
  | 410
  | 413
  | 415
  | 422
  | 428
  | 429
  | 500
  | 501
  | 503

interface ProblemBody {
  detail?: string
  error_code?: string
  errors?: { code: string; description: string }[]
  headers?: Record<string, string>
}

/** `throw problem(…)` answers with an error, and undoes the request's changes. */
export function problem(
  status: ProblemStatus,
  { headers, ...body }: ProblemBody = {},
): HTTPException {
  const res = new Response(JSON.stringify({ type: 'about:blank', status, ...body }), {
    status,
    headers: { 'Content-Type': 'application/problem+json', ...headers },
  })
  return new HTTPException(status, { res })
}

export function found<T>(record: T | undefined, what: string): T {
  if (record === undefined) throw problem(404, { detail: `${what}: не найдено` })
  return record
}

function parse<T extends z.ZodType>(schema: T, value: unknown): z.output<T> {
  const result = schema.safeParse(value)
  if (result.success) return result.data
  const errors = result.error.issues.map((issue) => ({
    code: `Validation.${[...issue.path, ...('keys' in issue ? issue.keys : [])].join('.') || 'Body'}`,
    description: issue.message,
  }))
  throw problem(400, { errors })
}

export async function readBody<T extends z.ZodType>(
  context: ApiContext,
  schema: T,
): Promise<z.output<T>> {
  context.set('isBodyRead', true)
  const body: unknown = await context.req.json().catch(() => {
    throw problem(400, { detail: 'Тело запроса не читается' })
  })
  return parse(schema, body)
}

/** For bodies of two forms, told apart by a field. */
export async function hasField(context: ApiContext, name: string): Promise<boolean> {
  const body: unknown = await context.req.json().catch(() => undefined)
  return Object.hasOwn(Object(body), name)
}

/** Reads form fields that are sent together with a file. */
export async function readForm<T extends z.ZodType>(
  context: ApiContext,
  schema: T,
): Promise<z.output<T>> {
  context.set('isBodyRead', true)
  const form = await context.req.formData().catch(() => new FormData())
  return parse(schema, Object.fromEntries(form))
}

/**
 * Reads the schema's parameters; others may be read separately. Repeated ones come as lists, the others as
 * texts.
 */
export function readQuery<T extends z.ZodObject>(context: ApiContext, schema: T): z.output<T> {
  const names = Object.keys(schema.shape)
  context.set('readParameters', [...(context.get('readParameters') ?? []), ...names])
  const query = names.flatMap((name) => {
    const values = context.req.queries(name)
    return values ? [[name, values.length > 1 ? values : values[0]]] : []
  })
  return parse(schema, Object.fromEntries(query))
}
