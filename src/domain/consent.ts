export type ConsentType = 'general_pd' | 'health_data'

/** The current version of a policy. */
export interface PolicyEntry {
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
