/*
 * Issues and checks short-lived permissions to upload one file. A grant tests the type and size
 * against the rules of the category, records the new key in `uploads` and signs the conditions.
 * The client brings the conditions back with the file, and `readPolicy` recomputes the signature
 * from them. Both sides share `secret`, so `loadSecret` has to run first.
 */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'

import * as z from 'zod'

import { problem, type ApiContext } from '../api/http'
import { signedInAccount } from '../api/people'
import { keepSecret } from '../secrets'
import { uploadRules, type UploadCategory, type UploadRule } from './rules'
import { uploads } from './uploads'

/**
 * Fifteen minutes, in milliseconds.
 */
const GRANT_LIFE = 15 * 60 * 1000

/** The signed conditions of an upload, with its expiry. */
const policySchema = z.strictObject({
  key: z.string(),
  contentType: z.string(),
  maxBytes: z.number(),
  expiresAt: z.number(),
})

export type UploadPolicy = z.output<typeof policySchema>

let secret = ''

export function loadSecret(file: string): void {
  secret = keepSecret(file, () => randomBytes(32).toString('hex'))
}

function sign(policy: string): string {
  return createHmac('sha256', secret).update(policy).digest('hex')
}

export function readPolicy(policy: string, signature: string): UploadPolicy | undefined {
  const expected = Buffer.from(sign(policy))
  const actual = Buffer.from(signature)
  // `timingSafeEqual` throws for buffers of unequal length, so the lengths are compared first.
  if (actual.length !== expected.length || !timingSafeEqual(actual, expected)) return undefined
  // The signature covers the Base64 text as it was sent, so nothing needs decoding before it
  // matches.
  const content = policySchema.parse(JSON.parse(Buffer.from(policy, 'base64').toString()))
  return content.expiresAt > Date.now() ? content : undefined
}

export interface UploadRequest {
  category: UploadCategory
  contentType: string
  sizeBytes: number
  /** How the file is sent. Default: POST, as a form. */
  method?: 'POST' | 'PUT'
  /** The client to whose records the file belongs; by default it is the trainer's own. */
  clientId?: string | null
}

/**
 * The folder follows the content type: `video/quicktime` with `mov` gives `video/<uuid>.mov`,
 * while spreadsheets go to `file`.
 */
function createKey(contentType: string, extension: string): string {
  const [kind = ''] = contentType.split('/')
  const folder = ['image', 'video', 'audio'].includes(kind) ? kind : 'file'
  return `${folder}/${randomUUID()}.${extension}`
}

/** Permission to upload one file directly to the object storage. */
export function createUploadGrant(context: ApiContext, request: UploadRequest) {
  const { category, contentType, sizeBytes, method = 'POST', clientId = null } = request
  const { extensions, maxBytes }: UploadRule = uploadRules[category]
  const extension = extensions[contentType]
  if (!extension) throw problem(415, { detail: 'Неподдерживаемый формат файла' })
  if (sizeBytes > maxBytes) {
    const limit = Math.round(maxBytes / 1024 / 1024)
    throw problem(413, { detail: `Файл слишком большой (макс. ${limit} МБ)` })
  }

  const key = createKey(contentType, extension)
  // Recorded before the file arrives. `checkFiles` therefore also looks for the file on the disk
  // before a record may refer to it.
  uploads.put({ id: key, accountId: signedInAccount(context).id, category, clientId })
  // The signed limit is the announced size, not the category's maximum: after a request for 1000
  // bytes, a file of 1001 is refused.
  const content: UploadPolicy = {
    key,
    contentType,
    maxBytes: sizeBytes,
    expiresAt: Date.now() + GRANT_LIFE,
  }
  const policy = Buffer.from(JSON.stringify(content)).toString('base64')
  const signature = sign(policy)
  // PUT sends the bare file, so the policy travels in the address. A POST form carries it in its
  // fields.
  if (method === 'PUT') {
    const uploadUrl = new URL(`/_storage/${key}`, context.req.url)
    uploadUrl.search = new URLSearchParams({ policy, signature }).toString()
    return { uploadUrl: uploadUrl.href, method, key }
  }
  const fields = { key, 'content-type': contentType, policy, 'x-amz-signature': signature }
  return { uploadUrl: new URL('/_storage/', context.req.url).href, method, fields, key }
}
