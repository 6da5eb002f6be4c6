/*
 * Checks which pictures findImageFault refuses, and that uploadImage stores nothing when the
 * permission is incomplete or the identity changes. The upload tests use a fake service and a fake
 * storage, and pass their own requestGrant, so each decides what the permission contains and what
 * happens while it is requested. Both expect a rejection and an empty list of stored files.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import type { UploadGrant } from '@/core/uploads'
import type { AuthStore } from '@/identity/authStore'
import { createFile, JPEG, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import { findImageFault, uploadImage } from './images'

const MOST_BYTES = 5 * 1024 * 1024
const TEXTS = { wrongType: 'type', empty: 'empty', tooLarge: 'size' }

// The size limit is inclusive: 5 × 1024 × 1024 = 5242880 passes, and one more gives 'size'.
// 'GIF89a' declared as image/jpeg passes the checks of type and size, so its fault comes from the
// content.
test.each([
  ['image/jpeg', JPEG, null],
  ['image/jpeg; quality=high', JPEG, null],
  ['image/jpeg', JPEG.padEnd(MOST_BYTES), null],
  ['image/jpeg', JPEG.padEnd(MOST_BYTES + 1), 'size'],
  ['image/jpeg', '', 'empty'],
  ['image/jpeg', 'GIF89a', 'type'],
  ['image/gif', 'GIF89a', 'type'],
  ['image/heic', '\0\0\0\x18ftypheic', 'type'],
])('%s', async (type, content, fault) => {
  expect(await findImageFault(createFile('Фото', type, content), TEXTS)).toBe(fault)
})

describe('an upload', () => {
  let auth: AuthStore

  beforeEach(async () => {
    ;({ auth } = await startFakeUploadService())
  })

  afterEach(() => {
    auth.$dispose()
    vi.unstubAllGlobals()
  })

  const fields = { key: 'k', 'content-type': 'image/jpeg', policy: 'p', signature: 's' }

  test.each<Pick<UploadGrant, 'method' | 'fields'>>([
    { method: 'PUT', fields },
    { method: 'POST' },
    { method: 'POST', fields: {} },
  ])('nothing is stored with the permission %o', async (grant) => {
    const uploads = startFakeStorage()
    const requestGrant = async () => ({ uploadUrl: 'https://storage.test/', key: 'k', ...grant })
    const photo = createFile('Фото', 'image/jpeg', JPEG)
    await expect(uploadImage(photo, { requestGrant })).rejects.toThrow('upload grant')
    expect(uploads).toEqual([])
  })

  test('somebody who signs in meanwhile does not get the picture', async () => {
    const uploads = startFakeStorage()
    // The identity changes before the permission is returned. uploadImage takes the identity
    // signal when it is called, before this function runs, so the change still reaches the upload.
    const requestGrant = async () => {
      auth.handleAuthorizationScopeMismatch()
      return { uploadUrl: 'https://storage.test/', key: 'k', method: 'POST' as const, fields }
    }
    const photo = createFile('Фото', 'image/jpeg', JPEG)
    await expect(uploadImage(photo, { requestGrant })).rejects.toThrow('identity changed')
    expect(uploads).toEqual([])
  })
})
