/*
 * Stores and delivers files over HTTP. Uploads arrive as a form or by PUT, and both routes check
 * the signed policy before `store` compares type and size. A download passes the handler that sets
 * headers, then the drawn seed pictures, the data folder and the seed files, until one of them
 * answers. The order of the GET routes is therefore part of the logic.
 */
import { join } from 'node:path'

import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { getMimeType } from 'hono/utils/mime'

import { drawPicture } from '../progress/seeds/pictures'
import { openFolder, removeFiles, SEED_FILES, storeFile } from './files'
import { loadSecret, readPolicy, type UploadPolicy } from './grants'

export interface Storage {
  routes: Hono
  reset: () => void
}

/** The object storage: uploads need a signed permission, downloads only the file's address. */
export function createStorage(dataFolder: string): Storage {
  // Also creates `dataFolder` itself, in which the key file lies.
  const folder = openFolder(dataFolder)
  loadSecret(join(dataFolder, 'storage.key'))

  const store = (policy: UploadPolicy, contentType: string, content: ArrayBuffer) => {
    if (contentType !== policy.contentType) return new Response('InvalidArgument', { status: 400 })
    const size = content.byteLength
    if (size === 0 || size > policy.maxBytes) return new Response('EntityTooLarge', { status: 400 })
    storeFile(policy.key, content)
    return new Response(null, { status: 204 })
  }

  const routes = new Hono()

  routes.post('*', async (context) => {
    // A malformed body becomes an empty form, whose empty signature is then refused with 403.
    const form = await context.req.formData().catch(() => new FormData())
    const field = (name: string) => String(form.get(name) ?? '')
    const file = form.get('file')
    const policy = readPolicy(field('policy'), field('x-amz-signature'))
    if (!policy || policy.key !== field('key')) return context.text('AccessDenied', 403)
    if (!(file instanceof File)) return context.text('InvalidArgument', 400)
    return store(policy, field('content-type'), await file.arrayBuffer())
  })

  routes.put('/:key{.+}', async (context) => {
    const { policy: text = '', signature = '' } = context.req.query()
    const policy = readPolicy(text, signature)
    // Without a valid policy the left side is undefined and differs from the key, so one test
    // covers both cases.
    if (policy?.key !== context.req.param('key')) return context.text('AccessDenied', 403)
    const contentType = context.req.header('Content-Type') ?? ''
    return store(policy, contentType, await context.req.arrayBuffer())
  })

  routes.get('*', async (context, next) => {
    // The later handlers run first, and the headers are then added to their answer. Errors are
    // left as they are, so that a missing file isn't cached for a year.
    await next()
    if (context.res.status >= 400) return
    context.header('Accept-Ranges', 'bytes')
    context.header('Cache-Control', 'max-age=31536000, immutable')
    context.header('X-Content-Type-Options', 'nosniff')
    // The extension `webm` serves sound and video alike, so the key's folder decides.
    if (/\/audio\/.+\.webm$/.test(context.req.path)) context.header('Content-Type', 'audio/webm')
    const fileName = context.req.query('download')
    if (fileName) {
      // `encodeURIComponent` leaves apostrophes alone, but in `filename*` they separate the
      // character set from the name.
      const encoded = encodeURIComponent(fileName).replaceAll("'", '%27')
      context.header('Content-Disposition', `attachment; filename*=UTF-8''${encoded}`)
    }
  })
  routes.get('/seeds/*', async (context, next) => {
    const picture = drawPicture(context.req.path.replace('/_storage/', ''))
    if (!picture) return next()
    const type = getMimeType(context.req.path) ?? ''
    return context.body(new Uint8Array(picture), 200, { 'Content-Type': type })
  })
  // Keys are relative to the root: `/_storage/image/a.png` is looked up as `/image/a.png`.
  const rewriteRequestPath = (path: string) => path.replace('/_storage/', '/')
  routes.get('*', serveStatic({ root: folder, rewriteRequestPath }))
  routes.get('*', serveStatic({ root: SEED_FILES, rewriteRequestPath }))

  return { routes, reset: removeFiles }
}
