/*
 * Builds the finished Markdown of the five legal documents once, when the module loads, by passing
 * each raw text through `fillIn`. Importers receive plain strings and still have to render them to
 * HTML.
 */
import consentForms from './documents/consentForms.md?raw'
import cookiePolicy from './documents/cookiePolicy.md?raw'
import dataProcessingAgreement from './documents/dataProcessingAgreement.md?raw'
import privacyPolicy from './documents/privacyPolicy.md?raw'
import publicOffer from './documents/publicOffer.md?raw'
import { fillIn } from './fillIn'

export const PUBLIC_OFFER_MARKDOWN = fillIn(publicOffer)
export const PRIVACY_POLICY_MARKDOWN = fillIn(privacyPolicy)
export const DPA_MARKDOWN = fillIn(dataProcessingAgreement)
export const COOKIE_POLICY_MARKDOWN = fillIn(cookiePolicy)
export const CONSENT_FORMS_MARKDOWN = fillIn(consentForms)
