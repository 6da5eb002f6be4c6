/*
 * Defines the checks for data entered about a client and creates the client's row. The field sets
 * are plain objects of zod schemas, to be spread into the request schemas of other modules, as the
 * draft routes do with figureFields. addClient does no checks of its own and expects data that has
 * already passed them.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import {
  type NewClient,
  CLIENT_GOAL_LABELS,
  CLIENT_LEVEL_LABELS,
  ClientStatus,
} from '@/domain/client'
import { CLIENT_LIMITS } from '@/domain/figureLimits'
import { REGISTRATION_LIMITS } from '@/domain/registration'

import { figure } from '../api/figure'
import { clients, type ClientRow } from '../people'

const LONGEST_NAME = REGISTRATION_LIMITS.name

const idOf = (labels: Readonly<Record<number, string>>, message: string) =>
  z.number(message).refine((id) => id in labels, message)

/**
 * Null is allowed for a figure that isn't known, but the key itself must be present unless the
 * enclosing schema makes it optional.
 */
export const figureFields = {
  age: figure(CLIENT_LIMITS.age, 'Возраст').nullable(),
  height: figure(CLIENT_LIMITS.height, 'Рост').nullable(),
  startWeight: figure(CLIENT_LIMITS.startWeight, 'Вес').nullable(),
}

/** Fields that trainers and clients themselves can fill in. */
export const personFields = {
  firstName: z
    .string('Укажите имя')
    .trim()
    .min(1, 'Укажите имя')
    .max(LONGEST_NAME, 'Имя слишком длинное'),
  lastName: z
    .string('Фамилия не читается')
    .trim()
    .max(LONGEST_NAME, 'Фамилия слишком длинная')
    .nullable()
    .transform((name) => name || null),
  ...figureFields,
  goalId: idOf(CLIENT_GOAL_LABELS, 'Выберите цель'),
  levelId: idOf(CLIENT_LEVEL_LABELS, 'Выберите уровень'),
}

/**
 * The order of the spreads matters. Fields listed after entered override it, so a new client
 * starts as invited, and known comes last so that a converted draft's notes, contraindications and
 * protocol replace the empty defaults.
 */
export function addClient(
  trainerId: string,
  entered: NewClient,
  known: Partial<Pick<ClientRow, 'contraindications' | 'introProtocol' | 'trainerNote'>> = {},
): ClientRow {
  return clients.put({
    id: randomUUID(),
    trainerId,
    accountId: null,
    ...entered,
    statusId: ClientStatus.Invited,
    contraindications: [],
    tags: [],
    phone: null,
    email: null,
    telegramUsername: null,
    avatarKey: null,
    isDemo: false,
    timeZoneId: null,
    introProtocol: null,
    trainerNote: null,
    createdOnUtc: new Date().toISOString(),
    ...known,
  })
}
