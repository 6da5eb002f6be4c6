/*
 * Holds the requests for the client's own profile and photo. A new photo takes two of them: a
 * grant for the upload, and afterwards `setMyAvatar` with the key of the stored file.
 */
import { apiClient, readJson, readVoid } from '@/core/http'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'

export interface ClientProfile {
  firstName: string
  lastName: string
  email: string
  avatarUrl: string | null
}

export const getMyProfile = (): Promise<ClientProfile> => readJson(apiClient.get('my/profile'))

export const requestMyUploadGrant = (file: UploadGrantRequest): Promise<UploadGrant> =>
  readJson(apiClient.post('my/upload-grant', { json: file }))

export const setMyAvatar = (avatarKey: string): Promise<void> =>
  readVoid(apiClient.put('my/avatar', { json: { avatarKey } }))

export const deleteMyAvatar = (): Promise<void> => readVoid(apiClient.delete('my/avatar'))
