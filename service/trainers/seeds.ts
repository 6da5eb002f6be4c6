/*
 * Seeds consents, Telegram connections, e-mail confirmation and branding for people who already
 * exist. All trainers, and clients with an account, first get the current consents; afterwards
 * single trainers are given deviating settings, so the order matters.
 */
import {
  CONSENT_TYPES,
  grantConsent,
  policyFor,
  revokeConsent,
  type Role,
} from '../consents/consents'
import { clients, trainers } from '../people'
import { figureKey } from '../progress/seeds/pictures'
import { trainerId } from '../seeds/person'
import { createTelegramLink, telegramLinks } from '../telegram/telegram'
import { brandings, emailVerifications } from './settings'

/** An earlier version of the consent forms. */
const EARLIER_VERSION = '1.0'

/**
 * The link must be created first: it starts unconnected, and the update needs its row.
 */
function connectTelegram(accountId: string): void {
  createTelegramLink(accountId)
  telegramLinks.update(accountId, { isConnected: true })
}

/**
 * The order is the array index, so pose 1 gets order 0 and pose 3 gets order 2.
 */
function seedBranding(): void {
  brandings.put({
    id: trainerId('marina'),
    logoKey: 'seeds/marina-logo.svg',
    primaryColor: '#1f6b58',
    welcomeMessage:
      'Рада, что вы здесь! Заполните короткую анкету, и через день-два я пришлю первую программу.',
    photoGuide: {
      instructions:
        'Снимайте утром натощак, при дневном свете, в одежде по фигуре. Камера на уровне пояса, в двух метрах от вас. Стойте свободно, ничего не втягивайте.',
      referenceImages: [1, 2, 3].map((pose, order) => ({
        key: figureKey('demo', pose, 3),
        order,
      })),
      videoKey: 'seeds/marina-guide.mp4',
    },
  })
}

/** Consents and settings. Call this after the people were seeded. */
export function seedSettings(): void {
  // Consents are stored by the person's id, while Telegram links need the account's id.
  const consent = (personId: string, role: Role, since: string): void => {
    for (const type of CONSENT_TYPES) {
      grantConsent(personId, type, policyFor(role, type).version, since)
    }
  }
  for (const { id, createdOnUtc } of trainers.all()) consent(id, 'trainer', createdOnUtc)
  for (const { id, accountId, telegramUsername, createdOnUtc } of clients.all()) {
    // A client without an account gets neither consents nor a Telegram link.
    if (!accountId) continue
    consent(id, 'client', createdOnUtc)
    if (telegramUsername) connectTelegram(accountId)
  }

  // the first trainer has complete settings, the second hardly any
  const marina = trainers.get(trainerId('marina'))
  if (marina) {
    connectTelegram(marina.accountId)
    // Dated back to the trainer's creation, so the address counts as confirmed without a new
    // request, once that is over five seconds ago.
    emailVerifications.put({ id: marina.accountId, sentOnUtc: marina.createdOnUtc })
  }
  const timur = trainers.get(trainerId('timur'))
  // Both calls come after the loop over all trainers, so that the earlier version and the
  // revocation follow the grants made there.
  if (timur) grantConsent(timur.id, 'general_pd', EARLIER_VERSION, timur.createdOnUtc)
  revokeConsent(trainerId('timur'), 'health_data')
  seedBranding()
}
