/*
 * Watches a client's check-ins for late answers, low wellbeing and missing photos. Each watch gets
 * the history and a day, and returns a finding or null. Episodes are built by asking about past
 * days too, so `today` may be long gone. The lists must be in chronological order, because the
 * first match is taken as the oldest and the last as the latest.
 */
import { CheckInMetricType } from '@/domain/checkin'

import { countPresentDays } from '../../clients/absences'
import { addDays, daysBetween } from '../../dates'
import { count, countDays } from '../words'
import type { Watch } from './watch'

const dateOf = (instant: string): string => instant.slice(0, 10)

export const trainerFeedbackOverdue: Watch = ({ sentCheckIns }, today) => {
  // On 20 April this covers check-ins sent on 17 April or earlier. Feedback given after the
  // watched day is ignored, so a past day still shows the check-in as waiting.
  const waiting = sentCheckIns.filter(
    ({ submittedOnUtc, feedback }) =>
      dateOf(submittedOnUtc) < addDays(today, -2) &&
      !(feedback && dateOf(feedback.givenOnUtc) <= today),
  )
  const [oldest] = waiting
  if (!oldest) return null
  const age = countDays(daysBetween(dateOf(oldest.submittedOnUtc), today))
  const checkIns = count(waiting.length, 'чек-ин', 'чек-ина', 'чек-инов')
  return {
    severity: 'danger',
    description:
      waiting.length === 1
        ? `Чек-ин ждёт ответа ${age}`
        : `${checkIns} ждут ответа, самый давний — ${age}`,
    path: `checkins/${oldest.id}`,
  }
}

export const wellnessShake: Watch = ({ sentCheckIns }, today) => {
  const latest = sentCheckIns.findLast(({ submittedOnUtc }) => dateOf(submittedOnUtc) < today)
  // A check-in from exactly 14 days ago still counts.
  if (!latest || dateOf(latest.submittedOnUtc) < addDays(today, -14)) return null
  const low = (latest.template?.fields ?? []).flatMap(({ id, label, typeId }) => {
    const text = latest.data?.answers.find(({ questionId }) => questionId === id)?.answerText
    // Only whole numbers from 1 to 10 pass, so a missing answer, free text or 7.5 is no scale. An
    // answer of 4 is low, 5 is not.
    const isScale = typeId === CheckInMetricType.Custom && /^([1-9]|10)$/.test(text ?? '')
    return isScale && Number(text) <= 4 ? [`${label.toLowerCase().split(',')[0]} ${text}/10`] : []
  })
  // One low answer is not enough for a finding.
  if (low.length < 2) return null
  return {
    severity: 'warning',
    description: `Самочувствие просело: ${low.join(', ')}`,
    path: `checkins/${latest.id}`,
  }
}

export const photoGap: Watch = ({ client, sentCheckIns, photoDates }, today) => {
  const threeWeeksAgo = addDays(today, -21)
  const asksForPhotos = sentCheckIns
    .at(-1)
    ?.template?.fields.some(({ typeId }) => typeId === CheckInMetricType.Photo)
  // A client who joined exactly 21 days ago is already checked, one who joined later is not.
  if (!asksForPhotos || dateOf(client.createdOnUtc) > threeWeeksAgo) return null
  const last = photoDates.findLast((date) => date < today)
  // The limit uses `countPresentDays`, while the text below names calendar days, so the two
  // numbers can differ.
  if (last && countPresentDays(client, last, today) <= 21) return null
  return {
    severity: 'warning',
    description: last
      ? `Последнее фото — ${countDays(daysBetween(last, today))} назад`
      : 'В чек-инах ещё не было ни одного фото',
    path: 'checkins',
  }
}
