import { apiClient, getPublicApiClient, readJson, readVoid } from '@/core/http'

export type ConsentType = 'general_pd' | 'health_data'

interface PolicyEntry {
  version: string
  textHash: string
}

export interface ConsentPolicy {
  trainerGeneral: PolicyEntry
  trainerHealthData: PolicyEntry
  clientGeneral: PolicyEntry
  clientHealthData: PolicyEntry
}

export interface ConsentRecord {
  consentType: ConsentType
  isGranted: boolean
  grantedPolicyVersion: string
  currentPolicyVersion: string
  /** The accepted wording is outdated; the consent still counts. */
  requiresReconsent: boolean
  grantedAt: string | null
}

export interface ConsentGrant {
  consentType: ConsentType
  policyVersion: string
  consentTextHash: string
}

/** The consent to exactly the wording that the policy names. */
export const toGrant = (
  consentType: ConsentType,
  { version, textHash }: PolicyEntry,
): ConsentGrant => ({ consentType, policyVersion: version, consentTextHash: textHash })

export const getConsentPolicy = (): Promise<ConsentPolicy> =>
  readJson(getPublicApiClient().get('public/consent-policy'))

export const getTrainerConsents = (): Promise<ConsentRecord[]> =>
  readJson(apiClient.get('trainers/me/consents'))

export const grantTrainerConsents = (grant: ConsentGrant): Promise<void> =>
  readVoid(apiClient.post('trainers/me/consents/grant', { json: grant }))

export const revokeTrainerConsents = (consentType: ConsentType): Promise<void> =>
  readVoid(apiClient.post('trainers/me/consents/revoke', { json: { consentType } }))

export const getClientConsents = (): Promise<ConsentRecord[]> =>
  readJson(apiClient.get('clients/me/consents'))

export const grantClientConsents = (grant: ConsentGrant): Promise<void> =>
  readVoid(apiClient.post('clients/me/consents/grant', { json: grant }))
