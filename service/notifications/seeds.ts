import { ClientStatus } from '@/domain/client'
import { NotificationType } from '@/domain/notification'

import { checkIns } from '../checkIns/checkIns'
import { addDays } from '../dates'
import { WorkoutDays } from '../home/workoutDays'
import { clients, fullName, trainers, type ClientRow } from '../people'
import { programs } from '../programs/programs'
import { resultsOfClient } from '../workouts/results'
import { isDone } from '../workouts/sessions'
import {
  tellOfCheckIn,
  tellOfFeedback,
  tellOfProgram,
  tellOfRegistration,
  tellOfWorkout,
} from './events'
import { tellOfFood } from './food'
import { isWithin, morningOf, tellInTheMorning, type Days } from './mornings'
import { markAsRead } from './notifications'

const HISTORY_DAYS = 45
const UNREAD_DAYS = 2
const QUIET_DAYS = 10

function tellOfTraining(client: ClientRow, days: Days): void {
  const done = resultsOfClient(client.id, '', days.today).filter(isDone)
  const lastDate = done.at(-1)?.recordedDate
  for (const result of done.filter(({ recordedDate }) => isWithin(recordedDate, days))) {
    const { trainingDays = [] } = programs.get(result.programId) ?? {}
    const day = trainingDays.find(({ id }) => id === result.trainingDayId)
    const by = result.recordedBy === fullName(client) ? 'client' : 'trainer'
    const session = { date: result.recordedDate }
    if (day) tellOfWorkout(client, by, { day, ...session }, result.createdOnUtc)
  }
  if (lastDate === undefined) return

  const quietSince = addDays(lastDate, QUIET_DAYS)
  const type = NotificationType.Inactivity
  tellInTheMorning(client, days, { type, date: quietSince })
  const workoutDays = new WorkoutDays(client.id, days.today)
  for (let date = days.from; date < days.today && date < quietSince; date = addDays(date, 1)) {
    if (workoutDays.mark(date) !== false) continue
    const type = NotificationType.MissedWorkout
    tellInTheMorning(client, days, { type, date: addDays(date, 1) })
  }
}

function tellOfCheckIns(client: ClientRow, days: Days): void {
  const dueSince = addDays(days.from, -1)
  const own = checkIns.filter(
    ({ clientId, dueDate }) => clientId === client.id && dueDate >= dueSince,
  )
  for (const checkIn of own) {
    const { id, submittedOnUtc, dueDate, feedback } = checkIn
    if (submittedOnUtc) tellOfCheckIn(client, 'client', checkIn, submittedOnUtc)
    if (feedback) tellOfFeedback(client, checkIn, feedback.text, feedback.givenOnUtc)
    const overdueOn = addDays(dueDate, 1)
    if (submittedOnUtc && submittedOnUtc < morningOf(overdueOn)) continue
    const type = NotificationType.OverdueCheckIn
    tellInTheMorning(client, days, { type, entityId: id, date: overdueOn })
  }
}

function tellOfPrograms(client: ClientRow, days: Days): void {
  const own = programs.filter(
    ({ clientId, status }) => clientId === client.id && status !== 'Draft',
  )
  for (const program of own) {
    const { id: entityId, name, duration } = program
    if (isWithin(duration.startDate, days)) {
      tellOfProgram(client, program, morningOf(duration.startDate))
    }
    const news = { entityId, about: `«${name}»` }
    tellInTheMorning(client, days, {
      ...news,
      type: NotificationType.ProgramExpirationWarning,
      date: addDays(duration.endDate, -7),
    })
    if (program.status === 'Completed') continue
    tellInTheMorning(client, days, {
      ...news,
      type: NotificationType.ProgramExpired,
      date: addDays(duration.endDate, 1),
    })
  }
}

/** What trainers and clients were told on some days, worked out from what was recorded on them. */
export function tellWhatHappened(days: Days): void {
  for (const client of clients.filter(({ statusId }) => statusId !== ClientStatus.Archived)) {
    for (const tell of [tellOfTraining, tellOfCheckIns, tellOfPrograms, tellOfFood])
      tell(client, days)
    const { accountId, createdOnUtc } = client
    if (accountId && createdOnUtc >= days.from) tellOfRegistration(client, createdOnUtc)
  }
}

/** The last weeks; trainers have yet to read the latest news, clients the latest answer. */
export function seedNotifications(today: string): void {
  tellWhatHappened({ from: addDays(today, -HISTORY_DAYS), today })
  for (const { id } of trainers.all()) markAsRead(id, morningOf(addDays(today, -UNREAD_DAYS)))
  for (const { id } of clients.all()) markAsRead(id, morningOf(addDays(today, -8)))
}
