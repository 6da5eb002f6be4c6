/*
 * Reads the consent policy and reads, grants and revokes consents over HTTP. The policy comes
 * through the public client, while the consents of trainers and clients have separate paths on the
 * main one. To save a consent, take an entry of the policy, turn it into a grant with `toGrant`
 * and pass that to the function for the person's role.
 */
import { apiClient, getPublicApiClient, readJson, readList, readVoid } from '@/core/http'
import type {
  ConsentGrant,
  ConsentPolicy,
  ConsentRecord,
  ConsentType,
  PolicyEntry,
} from '@/domain/consent'

/** Names the policy's version, so that the consent counts only for that wording. */
export const toGrant = (
  consentType: ConsentType,
  { version, textHash }: PolicyEntry,
): ConsentGrant => ({ consentType, policyVersion: version, consentTextHash: textHash })

export const getConsentPolicy = (): Promise<ConsentPolicy> =>
  readJson(getPublicApiClient().get('public/consent-policy'))

export const getTrainerConsents = (): Promise<ConsentRecord[]> =>
  readList(apiClient.get('trainers/me/consents'))

export const grantTrainerConsents = (grant: ConsentGrant): Promise<void> =>
  readVoid(apiClient.post('trainers/me/consents/grant', { json: grant }))

/**
 * Sends the type alone: unlike a grant, a revocation names no version or text hash.
 */
export const revokeTrainerConsents = (consentType: ConsentType): Promise<void> =>
  readVoid(apiClient.post('trainers/me/consents/revoke', { json: { consentType } }))

export const getClientConsents = (): Promise<ConsentRecord[]> =>
  readList(apiClient.get('clients/me/consents'))

export const grantClientConsents = (grant: ConsentGrant): Promise<void> =>
  readVoid(apiClient.post('clients/me/consents/grant', { json: grant }))
