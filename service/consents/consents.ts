/*
 * Records who has consented to what, and works out the current version and hash of each consent's
 * wording from a Markdown document. A row stores the version that was granted, and reading
 * compares it with the current one to tell whether the person must be asked again. The document is
 * read once, when the module loads, so an edit takes effect after a restart.
 */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'

import type { ConsentPolicy, ConsentRecord, ConsentType } from '@/domain/consent'

import { table, type Row } from '../store'

/** Its id is made by `consentId`. */
interface ConsentRow extends Row {
  isGranted: boolean
  policyVersion: string
  grantedAt: string
}

export type Role = 'trainer' | 'client'

export const CONSENT_TYPES: ConsentType[] = ['general_pd', 'health_data']

export const consents = table<ConsentRow>('consents')

const consentForms = readFileSync(
  new URL('../../src/legal/documents/consentForms.md', import.meta.url),
  'utf8',
)
/**
 * All four policies share this one version: "Версия 2.1" gives "2.1", and a document without such
 * a line gives "1.0".
 */
const [, version = '1.0'] = /Версия ([\d.]+)/.exec(consentForms) ?? []

/** The version and hash of a consent's wording, which is quoted in this section of the forms. */
function readPolicy(section: number) {
  // The dot and space keep section 1 from matching a heading such as "10. ".
  const text = consentForms.split(/^## /m).find((part) => part.startsWith(`${section}. `)) ?? ''
  // Only quoted lines are hashed, with their ">" marks. Editing the text around them leaves the
  // hash as it was.
  const wording = text.split('\n').filter((line) => line.startsWith('>'))
  return { version, textHash: createHash('sha256').update(wording.join('\n')).digest('hex') }
}

export const consentPolicy: ConsentPolicy = {
  trainerGeneral: readPolicy(1),
  trainerHealthData: readPolicy(2),
  clientGeneral: readPolicy(3),
  clientHealthData: readPolicy(4),
}

export function policyFor(role: Role, type: ConsentType) {
  if (role === 'trainer') {
    return type === 'health_data' ? consentPolicy.trainerHealthData : consentPolicy.trainerGeneral
  }
  return type === 'health_data' ? consentPolicy.clientHealthData : consentPolicy.clientGeneral
}

/**
 * A person has one id per type, so a later grant goes to the same row.
 */
const consentId = (personId: string, type: ConsentType): string => `${personId} ${type}`

export function grantConsent(
  personId: string,
  type: ConsentType,
  policyVersion: string,
  grantedAt = new Date().toISOString(),
): void {
  consents.put({ id: consentId(personId, type), isGranted: true, policyVersion, grantedAt })
}

export function revokeConsent(personId: string, type: ConsentType): void {
  const id = consentId(personId, type)
  // The version and date stay in the row. Without a row there is nothing to revoke.
  if (consents.get(id)) consents.update(id, { isGranted: false })
}

export function consentsOf(personId: string, role: Role): ConsentRecord[] {
  return CONSENT_TYPES.map((consentType) => {
    const consent = consents.get(consentId(personId, consentType))
    const { isGranted = false, policyVersion = '', grantedAt = null } = consent ?? {}
    // With "1.0" granted and "1.1" current, consent is needed again. After a revocation it isn't,
    // and the date is withheld.
    const currentPolicyVersion = policyFor(role, consentType).version
    return {
      consentType,
      isGranted,
      grantedPolicyVersion: policyVersion,
      currentPolicyVersion,
      requiresReconsent: isGranted && policyVersion !== currentPolicyVersion,
      grantedAt: isGranted ? grantedAt : null,
    }
  })
}
