import type { UploadGrant } from '@/core/uploads'

import { signInAsTrainer } from './fakeSession'

export interface GrantRequest {
  fileName: string
  contentType: string
  category: string
  targetClientId?: string
}

/** Signs a trainer in, and answers requests for upload grants. */
export async function startFakeUploadService() {
  const service = {
    requests: [] as GrantRequest[],
    grant: ({ contentType }: GrantRequest): Response | Promise<Response> => {
      const key = `files/${service.requests.length}`
      const fields = { key, 'content-type': contentType, policy: 'p', signature: 's' }
      const grant: UploadGrant = { uploadUrl: 'https://storage.test/', method: 'POST', fields, key }
      return Response.json(grant)
    },
  }
  const { auth } = await signInAsTrainer((path, body) => {
    if (!path.endsWith('/upload-grant')) return undefined
    const request = body as GrantRequest
    service.requests.push(request)
    return service.grant(request)
  })
  return { service, auth }
}
