import { getAppOrigin } from '@/core/config'
import { operator, settings } from '@/core/settings'

import consentForms from './documents/consentForms.md?raw'
import cookiePolicy from './documents/cookiePolicy.md?raw'
import dataProcessingAgreement from './documents/dataProcessingAgreement.md?raw'
import privacyPolicy from './documents/privacyPolicy.md?raw'
import publicOffer from './documents/publicOffer.md?raw'

// Where a document says {{name}}, it says what this installation is set up with.
const details: Record<string, string> = {
  ...operator,
  serviceAddress: getAppOrigin(),
  email: settings.supportEmail,
  messengerUrl: settings.messengerUrl,
  messengerHandle: settings.supportMessengerHandle,
}

const fillIn = (markdown: string): string =>
  markdown.replaceAll(/\{\{(\w+)\}\}/g, (mark, name: string) => details[name] ?? mark)

export const PUBLIC_OFFER_MARKDOWN = fillIn(publicOffer)
export const PRIVACY_POLICY_MARKDOWN = fillIn(privacyPolicy)
export const DPA_MARKDOWN = fillIn(dataProcessingAgreement)
export const COOKIE_POLICY_MARKDOWN = fillIn(cookiePolicy)
export const CONSENT_FORMS_MARKDOWN = fillIn(consentForms)
