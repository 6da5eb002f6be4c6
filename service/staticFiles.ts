/*
 * Answers HTTP requests with the files of a built web application. The address becomes a path,
 * `load` turns the path into a cached file with its type and ETag, and `answer` sets the headers
 * before `encode` picks a compressed form. The cache belongs to one listener and is keyed by the
 * full path, so files in a new folder get entries of their own.
 */
import { createHash } from 'node:crypto'
import { readFile, stat } from 'node:fs/promises'
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import { basename, dirname, extname, join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

import { getMimeType } from 'hono/utils/mime'

import { POLICY_FILE } from '../tools/securityPolicy.mjs'
import { readSettings } from './settings'

const COMPRESSIBLE = /^text\/|javascript|json|svg|xml|wasm|manifest/

interface StaticFile {
  folder: string
  changedAt: number
  type: string
  etag: string
  content: Buffer
  /**
   * Results by encoding name. They are promises, so that requests which arrive during a
   * compression share its result.
   */
  compressed: Map<string, Promise<Buffer>>
}

/**
 * Read once, when the module is loaded: later changes of the environment have no effect here.
 */
const { compression, identityPort } = readSettings()
const brotli = { params: { [constants.BROTLI_PARAM_QUALITY]: compression } }

const compressors = new Map([
  ['br', (content: Buffer) => promisify(brotliCompress)(content, brotli)],
  ['gzip', promisify<Buffer, Buffer>(gzip)],
])

/**
 * Serves the built application compressed and with cache headers, like a production server. `getFolder` is
 * called for each request, since a deployment changes the folder.
 */
export function serveStaticFiles(getFolder: () => string): RequestListener {
  const files = new Map<string, StaticFile>()

  async function load(path: string): Promise<StaticFile | undefined> {
    const details = await stat(path).catch(() => undefined)
    if (!details) return undefined
    if (details.isDirectory()) return load(join(path, 'index.html'))
    const known = files.get(path)
    // A file is read again only if its modification time differs. For a path not seen before, the
    // left side is undefined and equals no time.
    if (known?.changedAt === details.mtimeMs) return known
    const content = await readFile(path).catch(() => undefined)
    if (!content) return undefined // deleted by a deployment meanwhile
    const file = {
      folder: dirname(path),
      changedAt: details.mtimeMs,
      type: getMimeType(path) ?? 'application/octet-stream',
      etag: `"${createHash('sha256').update(content).digest('base64url')}"`,
      content,
      compressed: new Map<string, Promise<Buffer>>(),
    }
    files.set(path, file)
    return file
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const folder = getFolder()
    const { path, query } = readAddress(request)
    // A folder with a page of its own needs the final slash, or the page's relative links would
    // resolve against the parent folder. The target is relative too: `/about?a=1` leads to
    // `about/?a=1`, which is `/about/?a=1`.
    if (!path.endsWith('/') && (await load(join(folder, path, 'index.html')))) {
      return void response.writeHead(308, { Location: `${basename(path)}/${query}` }).end()
    }
    // Addresses such as `/clients/5` have no file and get the main page instead. A missing script
    // gets a 404, unless the request accepts HTML.
    const isPage = !extname(path) || request.headers.accept?.includes('text/html')
    const file =
      (await load(join(folder, path))) ??
      (isPage ? await load(join(folder, 'index.html')) : undefined)
    if (!file) return void response.writeHead(404).end()

    // Looked up beside the page that is sent, which can lie elsewhere than the requested path if
    // the main page stands in.
    const policy = file.type.startsWith('text/html') && (await load(join(file.folder, POLICY_FILE)))
    if (policy) {
      // Without its port, since `moveHere` appends another one: `localhost:3000` becomes
      // `localhost`.
      const host = request.headers.host?.replace(/:\d+$/, '') ?? 'localhost'
      response.setHeader('Content-Security-Policy', moveHere(policy.content.toString(), host))
      response.setHeader('Referrer-Policy', 'strict-origin-when-cross-origin')
    }
    response.setHeader('Content-Type', file.type)
    response.setHeader('ETag', file.etag)
    response.setHeader('Cache-Control', readCaching(path))
    response.appendHeader('Vary', 'Accept-Encoding')
    // Comes after the headers, so that a 304 carries the caching rules too, and before the
    // encoding, so that nothing is compressed in vain.
    if (request.headers['if-none-match'] === file.etag) return void response.writeHead(304).end()

    const content = await encode(file, request, response)
    // The length is that of the encoded content. HEAD gets the same headers without the body.
    response.setHeader('Content-Length', content.length)
    response.end(request.method === 'HEAD' ? undefined : content)
  }

  return (request, response) => {
    answer(request, response).catch((error: unknown) => {
      console.error(request.url, error)
      // Ends the connection, since the client would otherwise wait for an answer that never comes.
      response.destroy()
    })
  }
}

/** Replaces the production hosts in the content security policy by local ones. */
const moveHere = (policy: string, host: string): string =>
  policy
    .replace(/(?<=frame-src 'self') [^;]+/, ` http://${host}:${identityPort}`)
    .replace(/(?<=frame-ancestors 'self') [^;]+/, ' http://127.0.0.1:* http://localhost:*')

/**
 * Files in the two folders are kept for a year without asking. `no-cache` allows keeping a file
 * but demands a check by ETag before each use, while `no-store` forbids keeping it.
 */
function readCaching(path: string): string {
  if (/^\/(assets|about\/generated)\//.test(path)) return 'max-age=31536000, immutable'
  return path === '/release.json' ? 'no-store' : 'no-cache'
}

function readAddress({ url = '/' }: IncomingMessage): { path: string; query: string } {
  try {
    const { pathname, search } = new URL(url, 'http://localhost')
    const path = decodeURIComponent(pathname)
    // Tested after the decoding, because `/a%2F..%2Fb` shows its parent step as a path only then.
    // A malformed escape makes the decoding throw and also leads to `/`.
    return { path: path.includes('..') ? '/' : path, query: search }
  } catch {
    return { path: '/', query: '' }
  }
}

async function encode(
  { type, content, compressed }: StaticFile,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<Buffer> {
  const accepted = request.headers['accept-encoding'] ?? ''
  // The order of `compressors` decides: for `gzip, br` the answer is Brotli.
  const [name, compress] = [...compressors].find(([name]) => accepted.includes(name)) ?? []
  if (!name || !compress || !COMPRESSIBLE.test(type)) return content
  const result = compressed.get(name) ?? compress(content)
  // Stored before the result is awaited, so that the next request finds it at once.
  compressed.set(name, result)
  response.setHeader('Content-Encoding', name)
  return result
}
