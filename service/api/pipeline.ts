import { createHash } from 'node:crypto'

import { createMiddleware } from 'hono/factory'
import { HTTPException } from 'hono/http-exception'
import { matchedRoutes, routePath } from 'hono/route'

import type { Account } from '../accounts/accounts'
import { table, type Row, type Store } from '../store'
import { authorizationScope } from './authorizationContext'
import { problem, unknownField, type ApiContext, type Env } from './http'

/** Each request is a transaction, which is rolled back unless the answer is a success. */
export function asTransaction(store: Store) {
  return createMiddleware<Env>(async (context, next) => {
    await context.req.arrayBuffer() // a slow upload must not block other transactions
    await store.transaction(async () => {
      store.keepUpWithTime()
      await next()
      return context.res.status < 400
    })
  })
}

/** Requests by which the application finds out its scope, or sends before it has one. */
const SCOPELESS = /\/(auth\/(me|permissions)|trainers\/register-self|marketing\/events)$/

export function identify(findAccount: (accessToken: string) => Account | undefined) {
  return createMiddleware<Env>(async (context, next) => {
    const [, accessToken] = /^Bearer (.+)$/i.exec(context.req.header('Authorization') ?? '') ?? []
    const account = accessToken && findAccount(accessToken)
    if (account) {
      context.set('account', account)
      const scope = context.req.header('X-Palvano-Authorization-Scope')
      const isScopeless = scope === undefined && SCOPELESS.test(context.req.path)
      if (!isScopeless && scope !== authorizationScope(account)) {
        throw problem(428, { detail: 'Ваш доступ изменился. Обновите страницу.' })
      }
    }
    await next()
  })
}

export const signedInOnly = createMiddleware<Env>(async (context, next) => {
  const isKnownPath = matchedRoutes(context).some(({ method }) => method !== 'ALL')
  if (isKnownPath && !accountIdOf(context)) {
    throw problem(401, { detail: 'Войдите, чтобы продолжить' })
  }
  await next()
})

interface IdempotentAnswer extends Row {
  bodyHash: string
  status: number
  headers: Record<string, string>
  body: string
}

const idempotentAnswers = table<IdempotentAnswer>('idempotentAnswers')

/** A repeated request with the same idempotency key gets the first answer, and isn't executed again. */
export const idempotent = createMiddleware<Env>(async (context, next) => {
  const key = context.req.header('Idempotency-Key')
  if (!key || context.req.method === 'GET') return next()

  const { method, path } = context.req
  const id = hash(JSON.stringify([accountIdOf(context) ?? 'public', method, path, key]))
  const bodyHash = hash(await context.req.text())
  const earlier = idempotentAnswers.get(id)
  if (earlier && earlier.bodyHash !== bodyHash) {
    throw problem(422, { detail: 'Этот ключ запроса уже использован для других данных' })
  }
  if (earlier) {
    const body = earlier.status === 204 ? null : earlier.body
    return new Response(body, { status: earlier.status, headers: earlier.headers })
  }

  await next()
  const { status, headers } = context.res
  if (status >= 400) return undefined
  const body = await context.res.clone().text()
  idempotentAnswers.put({ id, bodyHash, status, headers: Object.fromEntries(headers), body })
  return undefined
})

async function findUnread(context: ApiContext): Promise<string[]> {
  const { readParameters = [], isBodyRead } = context.var
  const unread = Object.keys(context.req.query()).filter((name) => !readParameters.includes(name))
  if (isBodyRead || !(await context.req.text())) return unread
  const body: unknown = await context.req.json().catch(() => ({ body: undefined }))
  return [...unread, ...Object.keys(Object(body))]
}

/** Refuses parameters and bodies that no handler has read. Schemas refuse unknown fields of the others. */
export const refuseUnread = createMiddleware<Env>(async (context, next) => {
  await next()
  if (context.res.status >= 400) return
  const [name] = await findUnread(context)
  if (name === undefined) return
  throw problem(400, {
    errors: [{ code: `Validation.${name}`, description: unknownField([name]) }],
  })
})

export function answerError(error: Error, context: ApiContext): Response {
  if (error instanceof HTTPException) return error.getResponse()
  console.error(`${context.req.method} ${routePath(context)}`, error) // paths may contain secret codes
  return problem(500, { detail: 'Что-то пошло не так. Попробуйте ещё раз.' }).getResponse()
}

/** The signed-in account's id; undefined for public requests, although the type says otherwise. */
function accountIdOf(context: ApiContext): string | undefined {
  const account: Account | undefined = context.get('account')
  return account?.id
}

function hash(text: string): string {
  return createHash('sha256').update(text).digest('base64url')
}
