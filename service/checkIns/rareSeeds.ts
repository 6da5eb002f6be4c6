/*
 * Adds two check-in states for particular clients: one whose template no longer exists, and a
 * missed check-in that has feedback. The second step looks for a missed row among those already
 * stored, so it has to run after the seeds that create them.
 */
import { addDays } from '../dates'
import { idFor } from '../ids'
import { clients } from '../people'
import { clientId } from '../seeds/person'
import { checkIns, checkInSchedules, openDueCheckIns } from './checkIns'

/** A client whose template was deleted. His check-ins only ask for the weight. */
function seedWithoutTemplate(key: string, today: string): void {
  // Without this client in the store there is nothing to seed.
  const client = clients.get(clientId(key))
  if (!client) return
  const templateId = idFor('check-in template', 'deleted')
  // The last check-in was due 6 days ago, so the next is due tomorrow. Its window opened
  // yesterday, two days before the due date, and the call at the end opens it at once.
  const lastDueDate = addDays(today, -6)
  checkInSchedules.put({
    id: idFor('check-in schedule', key),
    clientId: client.id,
    templateId,
    frequencyId: 1,
    nextDueDate: addDays(lastDueDate, 7),
  })
  checkIns.put({
    id: idFor('check-in', key, lastDueDate),
    clientId: client.id,
    templateId,
    status: 'submitted',
    dueDate: lastDueDate,
    submittedOnUtc: `${addDays(lastDueDate, 1)}T05:10:00.000Z`,
    submittedLate: true,
    template: null,
    data: { weight: 97.3, measurements: [], photos: [], videos: [], answers: [] },
    feedback: null,
  })
  openDueCheckIns(client, today)
}

/** Trainer's feedback on a missed check-in. */
function answerMissedOne(key: string): void {
  const missed = checkIns.filter(
    (checkIn) => checkIn.clientId === clientId(key) && checkIn.status === 'missed',
  )
  // ISO dates sort correctly as text, so the first row is the latest missed one. Without any,
  // nothing is changed.
  const [latest] = missed.sort((a, b) => b.dueDate.localeCompare(a.dueDate))
  if (!latest) return
  checkIns.update(latest.id, {
    feedback: {
      text: 'Чек-ин пропустили, ничего страшного. Напишите, если неделя вышла тяжёлой: сделаем её легче.',
      mediaUrls: [],
      givenOnUtc: `${addDays(latest.dueDate, 2)}T11:40:00.000Z`,
      viewedOnUtc: null,
    },
  })
}

/** States that the other seeds seldom produce. */
export function seedRareCheckIns(today: string): void {
  seedWithoutTemplate('grigory', today)
  answerMissedOne('kristina')
}
