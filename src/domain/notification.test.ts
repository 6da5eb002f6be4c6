/*
 * Checks that a notification's kind is hidden when its title already says the same.
 */
import { expect, test } from 'vitest'

import { labelBesideTitle, NotificationType } from './notification'

const T = NotificationType

// One shared five-letter stem is enough: "трени" hides the label even where word order or endings
// differ.
test.each([
  [T.WorkoutCompleted, 'Тренировка записана', undefined],
  [T.MissedWorkout, 'Тренировка пропущена', undefined],
  [T.CheckInFeedback, 'Тренер ответил на ваш чек-ин', undefined],
  [T.Inactivity, 'Анна не тренируется', 'Неактивность'],
  [T.WorkoutCompleted, 'Анна Ковалёва', 'Тренировка записана'],
])('the kind %i beside the title "%s": %s', (notificationTypeId, title, shown) => {
  const news = { notificationTypeId, notificationTypeName: '', title }
  expect(labelBesideTitle(news)).toBe(shown)
})
