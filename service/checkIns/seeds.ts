/*
 * Creates sample check-in histories and later extends them day by day. seedCheckIns sets up a
 * schedule and walks back from its latest due date to the day the person joined, writing finished
 * rows directly. goOnCheckIns instead goes forward and uses the same opening and submitting
 * functions as the service. Both fill in reports through fillIn, and their random generators are
 * seeded with names and dates. Reports also go into the client's progress.
 */
import { type CheckinData, type CheckinFeedback, CheckInMetricType } from '@/domain/checkin'
import { ReminderDeliveryMode } from '@/domain/checkinReminder'
import { ClientStatus } from '@/domain/client'

import { addDays, daysBetween, weekdayOf } from '../dates'
import { idFor } from '../ids'
import type { ClientRow } from '../people'
import { bodyWeights, girthsOn, idForDay } from '../progress/progress'
import { measure, trueWeight } from '../progress/seeds/body'
import { figureKey, progressPictures } from '../progress/seeds/pictures'
import { clientId, wasThere, type Person, type Rhythm } from '../seeds/person'
import { createRandom, type Random } from '../seeds/random'
import { feedback, wellbeing } from '../seeds/words'
import {
  checkIns,
  checkInSchedules,
  checkInTemplates,
  formOf,
  openDueCheckIns,
  pendingCheckIns,
  windowOpensOn,
  type CheckInSchedule,
  type CheckInTemplateRow,
} from './checkIns'
import { recordReport, submitCheckIn } from './reports'

const { Photo, Question, Custom, Video } = CheckInMetricType

/**
 * The ids stored as a schedule's frequencyId.
 */
const frequencies = { weekly: 1, biweekly: 2, monthly: 3, daily: 4 }
/**
 * Days between seeded due dates. A month is taken as 30 days here, while the service itself moves
 * monthly dates by calendar month.
 */
const intervals = { weekly: 7, biweekly: 14, monthly: 30, daily: 1 }

interface Submission {
  /** The template's name. */
  name: string
  person: Person
  today: string
  daysAgo: number
  random: Random
}

/**
 * Here daysAgo counts back from today to the day of sending, and the weight, girths and photos are
 * those of that day.
 */
function fillIn(template: CheckInTemplateRow, submission: Omit<Submission, 'name'>): CheckinData {
  const { person, today, daysAgo, random } = submission
  const date = addDays(today, -daysAgo)
  const client = clientId(person.key)
  // A weight already recorded for that day is used as it is, so that the check-in and the progress
  // don't disagree.
  const weighing = bodyWeights.get(idForDay(bodyWeights, client, date))
  // Rounded to one decimal: 81.26 becomes 812.6, then 813, then 81.3.
  const usualWeight = Math.round((trueWeight(person, daysAgo) + random.noise(0.3)) * 10) / 10
  const weight = weighing?.weight ?? usualWeight
  const points = template.measurementPoints.map(({ pointId }) => pointId)
  const measured = girthsOn(client, date)
  // Even when the template has points, about 30% of reports leave the girths out. Where a point
  // was already measured that day, the recorded value replaces the generated one.
  const girths = (
    points.length > 0 && random.chance(0.7) ? measure(person, daysAgo, points) : []
  ).map(
    (girth) =>
      measured.find(({ measurementPointId: id }) => id === girth.measurementPointId) ?? girth,
  )
  const asksFor = (type: number): boolean => template.fields.some(({ typeId }) => typeId === type)
  const isDiligent = (person.diligence ?? 0) > 0.6
  // Photos come every other week, counted back from today: days 0 to 6 have them, 7 to 13 don't,
  // 14 to 20 do again.
  const sendsPhotos = asksFor(Photo) && isDiligent && Math.floor(daysAgo / 7) % 2 === 0
  const pictures = sendsPhotos ? progressPictures(person, daysAgo) : []
  // Question fields get a phrase, custom ones a number from 6 to 9. In the last two weeks a
  // worn-out person's number is 5 lower, so 7 becomes 2.
  const answers = template.fields
    .filter(({ typeId }) => typeId === Question || typeId === Custom)
    .map(({ id, typeId }) => ({
      questionId: id,
      answerText:
        typeId === Question
          ? random.pick(wellbeing)
          : String(random.integer(6, 9) - (person.isWornOut && daysAgo < 14 ? 5 : 0)),
    }))
  const videos = asksFor(Video) && isDiligent ? [{ url: 'videos/squat.mp4' }] : []
  return { weight, measurements: girths, photos: pictures, videos, answers }
}

/** Media in the trainer's feedback, by week. */
const ANSWER_MEDIA = [
  ['audio/voice.webm', figureKey('anna', 2, 1)],
  [],
  ['videos/squat.mp4'],
  [],
  [],
]

function answerTo({ today, daysAgo, random }: Submission): CheckinFeedback | null {
  // About 15% of reports sent less than 12 days ago stay unanswered.
  const isForgotten = random.chance(0.15) && daysAgo < 12
  // Reports from the last two days are still waiting for the trainer.
  if (daysAgo < 3 || isForgotten) return null
  // Feedback comes the day after sending: for a report from 5 days ago, that is 4 days ago.
  const givenOn = addDays(today, 1 - daysAgo)
  return {
    text: random.pick(feedback),
    mediaUrls: ANSWER_MEDIA[Math.floor(daysAgo / 7) % ANSWER_MEDIA.length] ?? [],
    givenOnUtc: `${givenOn}T11:40:00.000Z`,
    // the latest feedback is unread
    viewedOnUtc: daysAgo < 8 ? null : `${givenOn}T17:05:00.000Z`,
  }
}

function seedCheckIn(
  template: CheckInTemplateRow,
  dueDate: string,
  isOpen: boolean,
  submission: Submission,
): void {
  const { name, person, today, random } = submission
  // The chance of sending grows with diligence: 0.12 for 0, 0.56 for 0.5 and 1 for 1.
  const wantsTo = random.chance(0.12 + (person.diligence ?? 0) * 0.88)
  const delay = random.chance(0.12) ? 1 : 0
  // A delay moves the sending one day closer to today: a check-in due 10 days ago and sent a day
  // late was sent 9 days ago.
  const daysAgo = daysBetween(dueDate, today) - delay
  // Days from today on can't have a report yet, so such a check-in remains unsent.
  const isSubmitted = wantsTo && daysAgo > 0 && wasThere(person, daysAgo)
  // The caller's daysAgo refers to the due date. From here on it has to be the day of sending.
  const sent = { ...submission, daysAgo }
  const data = isSubmitted ? fillIn(template, sent) : null
  const answer = isSubmitted ? answerTo(sent) : null
  const unsent = isOpen ? 'pending' : 'missed'
  checkIns.put({
    id: idFor('check-in', name, dueDate),
    clientId: clientId(person.key),
    templateId: template.id,
    status: answer ? 'reviewed' : isSubmitted ? 'submitted' : unsent,
    dueDate,
    submittedOnUtc: isSubmitted ? `${addDays(today, -daysAgo)}T05:10:00.000Z` : null,
    submittedLate: isSubmitted && delay > 0,
    template: formOf(template),
    data,
    feedback: answer,
  })
  // The row is written without submitCheckIn, so the progress has to be filled here, under the day
  // of sending.
  if (data) recordReport(clientId(person.key), addDays(today, -daysAgo), data)
}

/** Reminder settings that match the existing opening day. */
function chooseReminder(schedule: CheckInSchedule): CheckInSchedule['reminder'] {
  const { frequencyId } = schedule
  const opensOn = windowOpensOn(schedule)
  const isByWeek = frequencyId === frequencies.weekly || frequencyId === frequencies.biweekly
  // Settings count Sunday as 7, hence the replacement of 0. Days 29 to 31 become 28, the highest
  // day that the settings accept.
  return {
    dayOfWeek: isByWeek ? weekdayOf(opensOn) || 7 : null,
    dayOfMonth: frequencyId === frequencies.monthly ? Math.min(28, +opensOn.slice(8)) : null,
    localTime: '08:30',
    deliveryModeId: ReminderDeliveryMode.Auto,
    timeZone: 'Europe/Moscow',
  }
}

interface Assignment {
  person: Person
  rhythm: Rhythm
  template: CheckInTemplateRow | undefined
  today: string
}

export function seedCheckIns({ person, rhythm, template, today }: Assignment): void {
  if (!template) return
  // A person's second rhythm gets its own name, which keeps its ids and random choices apart from
  // those of the main one.
  const name = rhythm === person.alsoChecksIn ? `${person.key} ${rhythm}` : person.key
  const random = createRandom(`check-ins ${name}`)
  const interval = intervals[rhythm]
  const schedule: CheckInSchedule = {
    id: idFor('check-in schedule', name),
    clientId: clientId(person.key),
    templateId: template.id,
    frequencyId: frequencies[rhythm],
    nextDueDate: addDays(today, person.nextCheckIn ?? random.integer(0, interval - 1)),
  }
  // Judged by the person's seed data, before any client row is involved.
  const isAway =
    person.statusId === ClientStatus.Paused || person.statusId === ClientStatus.Archived
  const joinedOn = addDays(today, -person.joined)
  // For someone who is away, check-ins end on the day they stopped. For the others the limit is
  // two days ahead, the furthest due date whose window can be open today.
  const leftOn = addDays(today, isAway ? -(person.stopped ?? 0) : 2)

  let dueDate = schedule.nextDueDate
  // Finds the newest check-in that has opened. With a weekly one due in 5 days, the window is
  // still closed, so history starts 2 days ago. With one due tomorrow, the window is open: history
  // starts there and the schedule moves on to 8 days from now.
  if (windowOpensOn(schedule) > today) dueDate = addDays(dueDate, -interval)
  else schedule.nextDueDate = addDays(dueDate, interval)
  // The main rhythm has reminder settings and the second has none, so both the configured and the
  // default case occur.
  const isSetUp = rhythm !== person.alsoChecksIn
  // Stored after nextDueDate has been settled, because the reminder's day is taken from it.
  checkInSchedules.put({ ...schedule, reminder: isSetUp ? chooseReminder(schedule) : undefined })

  // Goes from the newest due date to the oldest. Just the first seeded one may stay pending, and
  // for people who are away not even that one.
  for (let isOpen = !isAway; dueDate > joinedOn; dueDate = addDays(dueDate, -interval)) {
    if (dueDate > leftOn) continue
    const daysAgo = daysBetween(dueDate, today)
    seedCheckIn(template, dueDate, isOpen, { name, person, today, daysAgo, random })
    isOpen = false
  }
}

/** Adds the check-ins of the passed days. Most are filled in on their due date. */
export function goOnCheckIns(
  person: Person,
  client: ClientRow,
  since: string,
  today: string,
): void {
  // Today is left out of the loop, so check-ins due today stay open.
  for (let date = since; date < today; date = addDays(date, 1)) {
    // Opening as of the simulated day lets check-ins appear, and unsent ones become missed, in the
    // order in which it would have happened.
    openDueCheckIns(client, date)
    // A generator per person and day makes a day's choices independent of the date from which the
    // run starts.
    const random = createRandom(`check-ins ${person.key} ${date}`)
    const daysAgo = daysBetween(date, today)
    for (const checkIn of pendingCheckIns(client.id)) {
      const template = checkInTemplates.get(checkIn.templateId)
      // Drawn before the due date is compared, so pending check-ins due on other days use up
      // random numbers too.
      const isFilledIn = random.chance(person.diligence ?? 0) && wasThere(person, daysAgo)
      if (!template || checkIn.dueDate !== date || !isFilledIn) continue
      const data = fillIn(template, { person, today, daysAgo, random })
      // The given time sets the submission in the past and has the figures recorded at once. Later
      // days of the loop can then find them.
      submitCheckIn(client, checkIn, { by: 'client', data, date, at: `${date}T05:10:00.000Z` })
    }
  }
  // Opens what has become due today, which the loop didn't reach.
  openDueCheckIns(client, today)
}
