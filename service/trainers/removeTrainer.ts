/*
 * Deletes what belongs to a trainer across many tables, then overwrites the trainer's row with a
 * nameless one under the same id. The row stays because remaining clients still refer to it by
 * trainerId. Tables differ in their key: some rows name the trainer in a field, others have the
 * trainer's or the account's id as their own.
 */
import { clientDrafts } from '../clientDrafts/drafts'
import { removeClient } from '../clients/removeClient'
import { importConsents } from '../imports/sessions'
import { notifications } from '../notifications/notifications'
import { removeDiary } from '../nutrition/removeDiary'
import { onboardingLinks } from '../onboarding/links'
import { clients, trainers, type Trainer } from '../people'
import { programs, selfProgramsOf, templates } from '../programs/programs'
import { questionnaireTemplates } from '../questionnaires/questionnaires'
import { telegramLinks } from '../telegram/telegram'
import { removeOwnRecords } from './ownRecords'
import { brandings, emailVerifications } from './settings'

/**
 * Deletes the trainer's data. Clients with an account keep their history, in which the trainer has no name.
 */
export function removeTrainer({ id, accountId, createdOnUtc }: Trainer): void {
  for (const client of clients.all()) {
    if (client.trainerId === id && client.accountId === null) removeClient(client.id)
  }
  for (const table of [templates, clientDrafts, questionnaireTemplates, onboardingLinks]) {
    for (const row of table.all()) if (row.trainerId === id) table.remove(row.id)
  }
  // Must precede the removal of the programs below, since it finds the results through
  // selfProgramsOf.
  removeOwnRecords(id)
  for (const program of selfProgramsOf(id)) programs.remove(program.id)
  removeDiary(id)
  for (const row of notifications.all()) if (row.readerId === id) notifications.remove(row.id)
  // These two tables are keyed by the account's id, the next two by the trainer's.
  for (const table of [telegramLinks, emailVerifications]) table.remove(accountId)
  for (const table of [brandings, importConsents]) table.remove(id)
  trainers.put({
    id,
    accountId: '',
    firstName: 'Тренер',
    lastName: '',
    email: '',
    avatarKey: null,
    telegramUsername: null,
    onboardingTourCompleted: true,
    createdOnUtc,
  })
}
