import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import {
  type NewClient,
  CLIENT_LIMITS,
  CLIENT_GOAL_LABELS,
  CLIENT_LEVEL_LABELS,
  ClientStatus,
} from '@/domain/client'
import { REGISTRATION_LIMITS } from '@/domain/registration'

import { clients, type ClientRow } from '../people'

const LONGEST_NAME = REGISTRATION_LIMITS.name

const within = ({ min, max }: { min: number; max: number }, message: string) =>
  z.number(message).min(min, message).max(max, message)

const idOf = (labels: Readonly<Record<number, string>>, message: string) =>
  z.number(message).refine((id) => id in labels, message)

const AGE = 'Возраст — целое число от 10 до 110 лет'

export const figureFields = {
  age: within(CLIENT_LIMITS.age, AGE).int(AGE).nullable(),
  height: within(CLIENT_LIMITS.height, 'Рост — от 80 до 250 см').nullable(),
  startWeight: within(CLIENT_LIMITS.startWeight, 'Вес — от 20 до 500 кг').nullable(),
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
    .nullish()
    .transform((name) => name || null),
  age: figureFields.age.default(null),
  height: figureFields.height.default(null),
  startWeight: figureFields.startWeight.default(null),
  goalId: idOf(CLIENT_GOAL_LABELS, 'Выберите цель'),
  levelId: idOf(CLIENT_LEVEL_LABELS, 'Выберите уровень'),
}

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
