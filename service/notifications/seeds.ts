import { ClientStatus } from '@/domain/client'
import { NOTIFICATION_TYPE_LABELS, NotificationType } from '@/domain/notification'

import { checkIns } from '../checkIns/checkIns'
import { addDays, daysBetween } from '../dates'
import { clients, fullName, type ClientRow } from '../people'
import { activeProgramOf } from '../programs/programs'
import { idFor } from '../seeds/random'
import { resultsOfClient } from '../workouts/results'
import { readMarks, trainerNotifications } from './notifications'

const HISTORY_DAYS = 45
const UNREAD_DAYS = 2

interface News {
  type: number
  title: string
  body: string
  at: string
  entityId?: string
}

function workoutNews(client: ClientRow, name: string, from: string, today: string): News[] {
  const dates = new Set(
    resultsOfClient(client.id, from, addDays(today, -1)).map(({ recordedDate }) => recordedDate),
  )
  return [...dates].map((date) => ({
    type: NotificationType.WorkoutCompleted,
    title: 'Тренировка записана',
    body: `${name}: тренировка за ${date.split('-').toReversed().join('.')}`,
    at: `${date}T16:45:00.000Z`,
  }))
}

function checkInNews(client: ClientRow, name: string, from: string, today: string): News[] {
  return checkIns
    .filter(({ clientId, dueDate }) => clientId === client.id && dueDate >= from)
    .flatMap(({ id, submittedOnUtc, dueDate }): News[] => {
      const overdueOn = addDays(dueDate, 1)
      if (submittedOnUtc) {
        const type = NotificationType.CheckInSubmitted
        const body = `${name} ждёт вашего ответа`
        return [{ type, title: 'Новый чек-ин', body, at: submittedOnUtc, entityId: id }]
      }
      if (overdueOn >= today) return []
      const type = NotificationType.OverdueCheckIn
      const body = `${name} не отправляет отчёт`
      return [{ type, title: 'Чек-ин просрочен', body, at: `${overdueOn}T06:00:00.000Z` }]
    })
}

function otherNews(client: ClientRow, name: string, from: string, today: string): News[] {
  const news: News[] = []
  const joinedOn = client.createdOnUtc
  if (client.accountId && joinedOn >= from) {
    const type = NotificationType.ClientRegistered
    news.push({ type, title: 'Новый клиент', body: `${name} принимает приглашение`, at: joinedOn })
  }
  const program = activeProgramOf(client.id, today)
  const daysLeft = program ? daysBetween(today, program.duration.endDate) : Infinity
  if (program && daysLeft <= 7) {
    news.push({
      type: NotificationType.ProgramExpirationWarning,
      title: 'Программа скоро закончится',
      body: `${name}: «${program.name}»`,
      at: `${addDays(today, daysLeft - 8)}T06:00:00.000Z`,
      entityId: program.id,
    })
  }
  const isQuiet = resultsOfClient(client.id, addDays(today, -10), today).length === 0
  if (program && isQuiet && joinedOn < addDays(today, -14)) {
    const at = `${addDays(today, -2)}T06:00:00.000Z`
    const type = NotificationType.Inactivity
    news.push({ type, title: 'Клиент пропал', body: `${name} давно не тренируется`, at })
  }
  return news
}

/** What the trainers were told in the last weeks; the latest news are unread. */
export function seedNotifications(today: string): void {
  const from = addDays(today, -HISTORY_DAYS)
  const unreadFrom = addDays(today, -UNREAD_DAYS)
  for (const client of clients.filter(({ statusId }) => statusId !== ClientStatus.Archived)) {
    readMarks.put({ id: client.id, readUntil: unreadFrom })
    const name = fullName(client)
    const all = [workoutNews, checkInNews, otherNews].flatMap((tell) =>
      tell(client, name, from, today),
    )
    for (const { type, title, body, at, entityId = null } of all) {
      trainerNotifications.put({
        id: idFor('notification', client.id, type, at),
        trainerId: client.trainerId,
        notificationTypeId: type,
        notificationTypeName: NOTIFICATION_TYPE_LABELS[type] ?? title,
        title,
        body,
        createdOnUtc: at,
        relatedClientId: client.id,
        relatedEntityId: entityId,
        isRead: at < unreadFrom,
      })
    }
  }
}
