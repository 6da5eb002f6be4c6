/*
 * Words the notifications for what happens between client and trainer and passes them on to be
 * delivered. Where either side can act, the other one is told. Type and occasion together identify
 * a notification, so the occasion decides what counts as the same event: a fixed id for things
 * that are told once, or an id with a time for things that may recur. Taking a notification back
 * works only with the same type and occasion it was sent with.
 */
import { NotificationType } from '@/domain/notification'
import type { WorkoutDeload } from '@/domain/program'
import { DELOAD_REASON_LABELS, type DeloadReason } from '@/domain/workout'

import { fullName, type ClientRow } from '../people'
import { noteForTrainer, takeBack, tellClient, tellTrainer } from './notifications'
import type { Side } from './titles'

interface Session {
  day: { id: string; name: string }
  date: string
}

/**
 * A date without a time is parsed as midnight in UTC. Formatted in a zone west of it, it would
 * show the day before.
 */
const dayAndMonth = new Intl.DateTimeFormat('ru', {
  day: 'numeric',
  month: 'long',
  timeZone: 'UTC',
})

export const formatDate = (date: string): string => dayAndMonth.format(new Date(date))

/**
 * Gives, for example, «Ноги», 5 марта.
 */
const describe = ({ day, date }: Session): string => `«${day.name}», ${formatDate(date)}`

/** Identifies a workout's notification: only the first recorded exercise sends one. */
const workout = (dayId: string, date: string) => ({
  type: NotificationType.WorkoutCompleted,
  occasion: `${dayId} ${date}`,
})

export function tellOfWorkout(client: ClientRow, by: Side, session: Session, at?: string): void {
  const news = workout(session.day.id, session.date)
  const text = describe(session)
  // The trainer needs the client's name in the text; the client reads only that the trainer made
  // the record.
  if (by === 'client') tellTrainer(client, { ...news, at, body: `${fullName(client)}: ${text}` })
  else tellClient(client, { ...news, at, body: `Записал тренер: ${text}` })
}

/**
 * Builds its key with the same function as tellOfWorkout, so day and date must be those of the
 * notification sent.
 */
export const takeBackWorkout = (client: ClientRow, dayId: string, date: string): void =>
  takeBack(client, workout(dayId, date))

/**
 * The reason is part of the occasion: two deloads on the same day for different reasons are
 * separate and can be taken back separately.
 */
const deload = (dayId: string, date: string, reasonId: DeloadReason) => ({
  type: NotificationType.DeloadInitiated,
  occasion: `${dayId} ${date} ${reasonId}`,
})

export function tellOfDeload(
  client: ClientRow,
  by: Side,
  session: Session,
  reasonId: DeloadReason,
  at?: string,
): void {
  const news = { ...deload(session.day.id, session.date, reasonId), at }
  // In lower case because the label continues the line after "Причина:".
  const reason = DELOAD_REASON_LABELS[reasonId].toLowerCase()
  const text = `${describe(session)}. Причина: ${reason}`
  if (by === 'client') tellTrainer(client, { ...news, body: `${fullName(client)}: ${text}` })
  else tellClient(client, { ...news, body: text })
}

/**
 * The recorded date must equal the session's date passed to tellOfDeload; otherwise the occasions
 * differ.
 */
export const takeBackDeload = (
  client: ClientRow,
  { trainingDayId, recordedDate, reasonId }: WorkoutDeload,
): void => takeBack(client, deload(trainingDayId, recordedDate, reasonId))

export function tellOfRegistration(client: ClientRow, at?: string): void {
  const type = NotificationType.ClientRegistered
  const body = `${fullName(client)} принимает приглашение`
  // The client's id as the occasion makes this one event for each client.
  tellTrainer(client, { type, body, at, occasion: client.id })
}

/** Sends no push, since the trainer is notified of the new client already. */
export function noteQuestionnaire(
  client: ClientRow,
  { id, submittedOnUtc: at }: { id: string; submittedOnUtc: string },
): void {
  const type = NotificationType.QuestionnaireSubmitted
  // The occasion is the questionnaire's own id, so a further questionnaire counts as a new event.
  noteForTrainer(client, { type, body: fullName(client), entityId: id, occasion: id, at })
}

interface CheckIn {
  id: string
  dueDate: string
}

export function tellOfCheckIn(client: ClientRow, by: Side, { id }: CheckIn, at?: string): void {
  const news = { type: NotificationType.CheckInSubmitted, entityId: id, occasion: id, at }
  const body =
    by === 'client' ? `${fullName(client)} ждёт вашего ответа` : 'Тренер заполнил его за вас'
  // The recipient is the side that didn't fill in the check-in.
  const tell = by === 'client' ? tellTrainer : tellClient
  tell(client, { ...news, body })
}

export function tellOfFeedback(client: ClientRow, { id }: CheckIn, text: string, at: string): void {
  // The time makes each feedback on the same check-in an event of its own, unlike the check-in
  // itself, whose occasion is just its id.
  const occasion = `${id} ${at}`
  const type = NotificationType.CheckInFeedback
  tellClient(client, { type, body: text, entityId: id, occasion, at })
}

interface Answered {
  id: string
  recordedDate: string
}

/** One notification for each exercise and day, even if the trainer edits the feedback. */
export function tellOfAnswer(
  client: ClientRow,
  { id, recordedDate }: Answered,
  exerciseName: string,
  at: string,
): void {
  // The occasion takes the first ten characters of the time, which is the day of the answer, while
  // the text shows the day of the workout. Answers at 9:00 and 18:00 share an occasion; one on the
  // next day doesn't.
  tellClient(client, {
    type: NotificationType.WorkoutFeedback,
    body: `${exerciseName}, ${formatDate(recordedDate)}`,
    entityId: id,
    occasion: `${id} ${at.slice(0, 10)}`,
    at,
  })
}

/**
 * With the time in the occasion, a later reminder of the same check-in isn't taken for the earlier
 * one.
 */
export function tellOfReminder(client: ClientRow, { id, dueDate }: CheckIn, at: string): void {
  tellClient(client, {
    type: NotificationType.CheckInPending,
    body: `Срок: ${formatDate(dueDate)}`,
    entityId: id,
    occasion: `${id} ${at}`,
    at,
  })
}

export function tellOfProgram(
  client: ClientRow,
  program: { id: string; name: string },
  at = new Date().toISOString(),
): void {
  const { id: entityId, name } = program
  // Client and trainer get the same type, occasion and time; only the text differs. The program's
  // id as the occasion means that activating it again is no new event.
  const news = { type: NotificationType.ProgramActivated, entityId, occasion: entityId, at }
  tellClient(client, { ...news, body: `«${name}» ждёт вас` })
  noteForTrainer(client, { ...news, body: `${fullName(client)}: «${name}»` })
}

export function tellOfEndingProgram(
  client: ClientRow,
  { id, name }: { id: string; name: string },
  type: typeof NotificationType.ProgramExpirationWarning | typeof NotificationType.ProgramExpired,
  at: string,
): void {
  // The warning and the expiry share the program's id as their occasion, and the type alone tells
  // them apart.
  tellClient(client, { type, body: `«${name}»`, entityId: id, occasion: id, at })
}

export function tellOfMacros(
  client: ClientRow,
  calories: number,
  at = new Date().toISOString(),
): void {
  // The time alone is the occasion, so each change of the targets is an event of its own.
  const news = { type: NotificationType.MacrosUpdated, occasion: at, at }
  // The Russian format groups thousands with a space: 2200 becomes "2 200 ккал в день".
  const target = `${calories.toLocaleString('ru')} ккал в день`
  tellClient(client, { ...news, body: target })
  noteForTrainer(client, { ...news, body: `${fullName(client)}: ${target}` })
}

export function tellOfFirstFood(client: ClientRow, at = new Date().toISOString()): void {
  // The constant occasion makes any later call for this client the same event as the first.
  const news = { type: NotificationType.FirstDiaryEntryLogged, occasion: 'first', at }
  tellTrainer(client, { ...news, body: `${fullName(client)} начинает вести дневник питания` })
}
