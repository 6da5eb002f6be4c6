/*
 * Checks the legal texts after their placeholders are filled: the rendered documents by their
 * links and tables, the two consents by where the extracted text begins and ends. The expected
 * counts are exact, so adding a table or a contents entry to a document means changing its row
 * here.
 */
import { expect, test } from 'vitest'

import { extractConsentText, renderConsentText } from '@/identity/consent/consentText'

import {
  CONSENT_FORMS_MARKDOWN,
  COOKIE_POLICY_MARKDOWN,
  DPA_MARKDOWN,
  PRIVACY_POLICY_MARKDOWN,
  PUBLIC_OFFER_MARKDOWN,
} from './legalContent'
import { renderLegalDocument } from './renderLegalDocument'

test.each([
  { name: 'offer', markdown: PUBLIC_OFFER_MARKDOWN, contents: 0, tables: 2 },
  { name: 'privacy policy', markdown: PRIVACY_POLICY_MARKDOWN, contents: 15, tables: 17 },
  { name: 'processing agreement', markdown: DPA_MARKDOWN, contents: 0, tables: 2 },
  { name: 'cookie policy', markdown: COOKIE_POLICY_MARKDOWN, contents: 0, tables: 5 },
  { name: 'consent forms', markdown: CONSENT_FORMS_MARKDOWN, contents: 7, tables: 4 },
])('the $name is complete and its contents lead somewhere', ({ markdown, contents, tables }) => {
  const { content } = Object.assign(document.createElement('template'), {
    innerHTML: renderLegalDocument(markdown),
  })
  // The hash of a link is percent-encoded while ids are plain text, so Cyrillic targets are found
  // only after decoding. A link without a target gives null, which the check below rejects.
  const targets = [...content.querySelectorAll<HTMLAnchorElement>('a[href^="#"]')].map(({ hash }) =>
    content.getElementById(decodeURIComponent(hash.slice(1))),
  )
  expect(targets).toHaveLength(contents)
  expect(targets).not.toContain(null)
  expect(content.querySelectorAll('[role="region"] > table')).toHaveLength(tables)
  // `fillIn` leaves a mark without a setting untouched, so a remaining brace shows a missing or
  // misspelt name.
  expect(markdown).not.toMatch(/[{}]/)
})

test.each([
  { type: 'general', title: 'СОГЛАСИЕ НА ОБРАБОТКУ ПЕРСОНАЛЬНЫХ ДАННЫХ' },
  { type: 'health', title: 'СОГЛАСИЕ НА ОБРАБОТКУ ДАННЫХ О ЗДОРОВЬЕ' },
] as const)('the client reads the whole $type consent and nothing else', ({ type, title }) => {
  const text = extractConsentText(CONSENT_FORMS_MARKDOWN, type)
  expect(text).toMatch(new RegExp(String.raw`^\*\*${title}\*\*\n\n`))
  // The text has to stop right after the link to the privacy policy; checkboxes and confirmations
  // stay out.
  expect(text).toMatch(/\(http[^)]+\/privacy\)\.$/)
  expect(text).not.toMatch(/☐|AI|Подтверждаю/)

  const names = { clientName: 'Анна Белова', trainerName: 'Илья Громов' }
  const html = renderConsentText(CONSENT_FORMS_MARKDOWN, type, names)
  expect(html).toContain('Я, <strong>Анна Белова</strong>,')
  expect(html).toContain('мой тренер, Илья Громов.')
  // A bracket left over would mean a placeholder or a link that reached the reader as raw text.
  expect(html).not.toContain('[')
})
