/*
 * Builds the cache keys for what signed-in people read about themselves, in two families that
 * begin with `self-training` and `my`. Members of `group` get their second element from their
 * name, while `key` spells out a path of its own. Matching goes by leading elements, so
 * invalidating `my.program()` also reaches each `my.programDetail(id)`, and `daySummaryPrefix`
 * reaches a day's summaries for all dates. Both first elements are listed in `PERSISTED_ROOTS`;
 * renaming one here alone would stop its answers from being stored.
 */
import { filters, group, id, key, nothing, today, trainingDate, trainingDay } from './build'

/** A trainer's own training. */
export const selfTraining = {
  ...group(['self-training'], {
    program: nothing,
    history: nothing,
    dayDates: trainingDay,
    weights: today,
    weightTrend: today,
    measurements: today,
    strengthExercises: nothing,
    nutrition: nothing,
  }),
  programDetail: key(['self-training', 'program'], id),
  dayResults: key(['self-training', 'workouts'], trainingDay),
  daySummary: key(['self-training', 'summary'], trainingDate),
  daySummaryPrefix: key(['self-training', 'summary'], trainingDay),
  strengthProgress: key(['self-training', 'strength'], id),
  nutritionHistory: key(['self-training', 'nutrition', 'history'], nothing),
}

/** A client's own data. */
export const my = {
  ...group(['my'], {
    dashboard: today,
    profile: nothing,
    trainer: nothing,
    program: nothing,
    weights: today,
    weightTrend: today,
    nutrition: nothing,
    telegramStatus: nothing,
    measurements: today,
    photos: nothing,
    strengthExercises: nothing,
    daySummary: trainingDate,
    dayDates: trainingDay,
    programDaysStatus: id,
    feedback: nothing,
    notifications: filters,
    notificationCenter: nothing,
    notificationPreferences: nothing,
    checkinSchedules: nothing,
    dailyTarget: nothing,
    // Both ends belong to the key, so overlapping ranges are cached apart; `['my', 'daily-steps']`
    // reaches all of them.
    dailySteps: (from: string, to: string) => [from, to],
  }),
  programDetail: key(['my', 'program'], id),
  workoutResults: key(['my', 'workouts'], trainingDay),
  daySummaryPrefix: key(['my', 'day-summary'], trainingDay),
  pendingCheckin: key(['my', 'checkin', 'pending'], nothing),
  checkinDetail: key(['my', 'checkin'], id),
  checkinHistory: key(['my', 'checkins'], nothing),
  strengthProgress: key(['my', 'strength'], id),
}
