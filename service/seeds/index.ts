/*
 * Determines the current day and runs all seed functions for it in a fixed order. The same day is
 * passed to each function that needs one, so their relative dates fit together.
 */
import { getLocalTimeZone, today } from '@internationalized/date'

import { seedAttachments } from '../attachments/seeds'
import { seedClientDrafts } from '../clientDrafts/seeds'
import { seedSignals } from '../dashboard/seeds'
import { seedImports } from '../imports/seeds'
import { seedInvitations } from '../invitations/seeds'
import { seedOnboardingLinks } from '../onboarding/seeds'
import { seedPrograms } from '../programs/seeds'
import { seedQuestionnaires } from '../questionnaires/seeds'
import { seedSettings } from '../trainers/seeds'
import { seedHistory } from './history'
import { seedPeople } from './people'

/**
 * Gives a date such as 2025-05-18 in the time zone of the machine that runs the service, not in
 * UTC.
 */
export function currentDay(): string {
  return today(getLocalTimeZone()).toString()
}

/** People must be seeded first: all other seeds refer to them. */
export function seed(): void {
  // Read once, so that a run that passes midnight doesn't mix two days.
  const day = currentDay()
  seedPeople(day)
  seedClientDrafts(day)
  seedSettings()
  seedInvitations(day)
  seedPrograms(day)
  seedHistory(day)
  seedAttachments(day)
  seedQuestionnaires(day)
  seedOnboardingLinks(day)
  seedImports(day)
  seedSignals(day)
}
