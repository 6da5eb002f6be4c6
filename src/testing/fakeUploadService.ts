/*
 * Grants uploads to a signed-in trainer in tests. A request whose path ends in `/upload-grant` is
 * recorded and answered by `service.grant`, and any other goes to the test's `answer`.
 */
import type { UploadGrant } from '@/core/uploads'

import { signInAsTrainer, type Answer } from './fakeSession'

export interface GrantRequest {
  fileName: string
  contentType: string
  category: string
  targetClientId?: string
}

/** Signs a trainer in, and answers requests for upload grants. `answer` gets all others. */
export async function startFakeUploadService(answer: Answer = () => undefined) {
  const service = {
    requests: [] as GrantRequest[],
    grant: ({ contentType }: GrantRequest): Response | Promise<Response> => {
      // The request is recorded before this runs, so the first key is `files/1`.
      const key = `files/${service.requests.length}`
      const fields = { key, 'content-type': contentType, policy: 'p', signature: 's' }
      const grant: UploadGrant = { uploadUrl: 'https://storage.test/', method: 'POST', fields, key }
      return Response.json(grant)
    },
  }
  const { auth } = await signInAsTrainer((path, body, headers) => {
    if (!path.endsWith('/upload-grant')) return answer(path, body, headers)
    const request = body as GrantRequest
    service.requests.push(request)
    // Looked up on `service` for each request, so a test can replace `grant` at any time to refuse
    // or delay one.
    return service.grant(request)
  })
  return { service, auth }
}
