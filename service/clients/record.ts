/*
 * Turns a stored client row into the two answers about a client, the short list item and the full
 * record. Both begin with the same shared fields and then add their own, so a field added to the
 * shared part reaches both. Nothing is stored here: programs, engagement and check-in schedules
 * are looked up on each call.
 */
import {
  type Client,
  type ClientListItem,
  CLIENT_GOAL_LABELS,
  CLIENT_LEVEL_LABELS,
  CLIENT_STATUS_LABELS,
} from '@/domain/client'

import { schedulesOf } from '../checkIns/checkIns'
import { fullName, type ClientRow } from '../people'
import { programsOf, statusOn } from '../programs/programs'
import { engagementOf } from './engagement'

/**
 * The row holds only the avatar's key, so the caller passes in the finished URL or null.
 */
function described(client: ClientRow, avatarUrl: string | null) {
  const { id, firstName, lastName, statusId, goalId, levelId, age, isDemo, createdOnUtc } = client
  return {
    id,
    firstName,
    lastName,
    fullName: fullName(client),
    statusId,
    statusName: CLIENT_STATUS_LABELS[statusId],
    goalId,
    goalName: CLIENT_GOAL_LABELS[goalId] ?? '',
    levelId,
    age,
    avatarUrl,
    isDemo,
    createdOnUtc,
  }
}

export function listItem(
  client: ClientRow,
  avatarUrl: string | null,
  today: string,
): ClientListItem {
  // A program's status depends on the date. The first one that is active or a draft wins, in the
  // order of `programsOf`: Draft before Active gives Draft, and no match gives null.
  const statuses = programsOf(client.id, today).map((program) => statusOn(program, today))
  return {
    ...described(client, avatarUrl),
    trainerNote: client.trainerNote,
    activeProgramStatus:
      statuses.find((status) => status === 'Active' || status === 'Draft') ?? null,
  }
}

/**
 * The answer tells whether the client has an account, but not the account's id.
 */
export function clientRecord(client: ClientRow, avatarUrl: string | null, today: string): Client {
  const { height, startWeight, contraindications, tags, phone, email } = client
  const { telegramUsername, timeZoneId, introProtocol, accountId } = client
  return {
    ...described(client, avatarUrl),
    levelName: CLIENT_LEVEL_LABELS[client.levelId] ?? '',
    height,
    startWeight,
    contraindications,
    tags,
    phone,
    email,
    telegramUsername,
    hasClientAccount: accountId !== null,
    timeZoneId,
    engagement: engagementOf(client, today),
    checkInAssignments: schedulesOf(client.id).map(({ templateId, frequencyId }) => ({
      templateId,
      frequencyId,
    })),
    introProtocol,
  }
}
