/*
 * Holds the notification titles and derives from them who can get which type. A title for a side
 * is what makes a type available to it, for the compiler through ToldTo and at run time through
 * TOLD_TO_CLIENTS. The satisfies clause demands an entry for every type, while as const keeps the
 * exact keys that ToldTo depends on.
 */
import { NotificationType } from '@/domain/notification'

const T = NotificationType

export type Side = 'trainer' | 'client'

/** Notification titles by type and by who gets them. */
export const TITLES = {
  [T.ProgramActivated]: { trainer: 'Программа активирована', client: 'Новая программа' },
  [T.ProgramExpired]: { trainer: 'Программа закончилась', client: 'Программа закончилась' },
  [T.MacrosUpdated]: { trainer: 'План питания обновлён', client: 'План питания обновлён' },
  [T.CheckInFeedback]: { client: 'Тренер ответил на ваш чек-ин' },
  [T.CheckInSubmitted]: { trainer: 'Новый чек-ин', client: 'Чек-ин заполнен' },
  [T.QuestionnaireSubmitted]: { trainer: 'Анкета заполнена' },
  [T.MissedWorkout]: { trainer: 'Тренировка пропущена' },
  [T.OverdueCheckIn]: { trainer: 'Чек-ин просрочен' },
  [T.Inactivity]: { trainer: 'Клиент давно не тренируется' },
  [T.LowCompliance]: { trainer: 'Мало тренировок за неделю' },
  [T.ProgramExpirationWarning]: {
    trainer: 'Программа скоро закончится',
    client: 'Программа скоро закончится',
  },
  [T.CheckInPending]: { client: 'Тренер ждёт ваш чек-ин' },
  [T.MultipleCheckInsMissed]: { trainer: 'Чек-ины пропущены' },
  [T.WorkoutCompleted]: { trainer: 'Тренировка записана', client: 'Тренировка записана' },
  [T.DeloadInitiated]: { trainer: 'Разгрузочная тренировка', client: 'Разгрузочная тренировка' },
  [T.WorkoutFeedback]: { client: 'Тренер ответил на вашу тренировку' },
  [T.ClientRegistered]: { trainer: 'Новый клиент' },
  [T.FirstDiaryEntryLogged]: { trainer: 'Дневник питания запущен' },
  [T.DailyMacroDeviationDetected]: { trainer: 'Отклонение от плана питания' },
  [T.FoodDiaryWeeklyCompliance]: { trainer: 'Итоги недели по питанию' },
} as const satisfies Record<NotificationType, Partial<Record<Side, string>>>

/** The notification types that a side can get. */
export type ToldTo<Reader extends Side> = {
  /**
   * A type without a title for the reader becomes never, which disappears from the union.
   * CheckInFeedback has only a client title, so tellTrainer doesn't accept it.
   */
  [Type in NotificationType]: (typeof TITLES)[Type] extends Record<Reader, string> ? Type : never
}[NotificationType]

/**
 * The run-time counterpart of ToldTo<'client'>, since types can't be listed while the program
 * runs. Giving a type a client title also adds it to the client's preferences.
 */
export const TOLD_TO_CLIENTS: readonly NotificationType[] = Object.values(NotificationType).filter(
  (type) => 'client' in TITLES[type],
)
