/*
 * Finds the title and Markdown of a legal document by its key. The lookup has no failure case: a
 * missing or unknown key gives the public offer, the same object that `terms` leads to.
 */
import {
  COOKIE_POLICY_MARKDOWN,
  DPA_MARKDOWN,
  PRIVACY_POLICY_MARKDOWN,
  PUBLIC_OFFER_MARKDOWN,
} from './legalContent'

interface LegalDocument {
  title: string
  markdown: string
}

const PUBLIC_OFFER: LegalDocument = { title: 'Договор-оферта', markdown: PUBLIC_OFFER_MARKDOWN }

/**
 * The key type includes `undefined` so that an optional key can be looked up without a check
 * first.
 */
export const LEGAL_DOCUMENTS = new Map<string | undefined, LegalDocument>([
  ['terms', PUBLIC_OFFER],
  ['privacy', { title: 'Политика конфиденциальности', markdown: PRIVACY_POLICY_MARKDOWN }],
  ['dpa', { title: 'Соглашение об обработке данных', markdown: DPA_MARKDOWN }],
  ['cookies', { title: 'Политика Cookie', markdown: COOKIE_POLICY_MARKDOWN }],
])

export const selectLegalDocument = (key?: string): LegalDocument =>
  LEGAL_DOCUMENTS.get(key) ?? PUBLIC_OFFER
