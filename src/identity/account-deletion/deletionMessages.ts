/*
 * Holds the Russian texts about a deletion: its stages, the data that is kept, and failed
 * requests. `REFUSALS` serves two purposes, as its keys decide which errors count as a refusal and
 * its values are the messages, so a status added there changes both.
 */
import { ApiError } from '@/core/errors'
import type { DeletionStage } from '@/domain/accountDeletion'

export const DELETION_STATUS_LABELS: Readonly<Record<DeletionStage, string>> = {
  Requested: 'Заявка принята',
  Quiesced: 'Доступ закрыт',
  Purging: 'Удаляем данные',
  ExternalCleanup: 'Завершаем очистку',
  Completed: 'Аккаунт удалён',
  Failed: 'Не удалось завершить удаление',
}

export const RETAINED_DATA_NOTES: readonly string[] = [
  'Обезличенные расчётные записи и сведения об инцидентах.',
  'Факты согласий с версией документа и временем, без IP-адреса и данных устройства.',
  'Технический идентификатор для запрета повторной доставки.',
  'Квитанция удаления и хеш секрета восстановления — 90 дней.',
  'Обезличенные обработанные сообщения — до очистки после 30 дней.',
]

const REFUSALS: Readonly<Record<number, string>> = {
  401: 'Неверный пароль',
  422: 'Введите УДАЛИТЬ',
  429: 'Слишком много попыток. Попробуйте позже.',
  503: 'Сервис входа временно недоступен',
}

/** The service has refused the request, so there is no deletion whose status could be shown. */
export const isDeletionRefused = (error: unknown): boolean =>
  error instanceof ApiError && error.status in REFUSALS

export function getDeletionErrorMessage(error: unknown): string {
  if (error instanceof ApiError) {
    const isSwitchedOff = error.problem?.error_code === 'Accounts.DeletionDisabled'
    // Has to come before the table, which has a text of its own for 503 without this code.
    if (error.status === 503 && isSwitchedOff) return 'Удаление временно недоступно'
    const refusal = REFUSALS[error.status]
    if (refusal) return refusal
  }
  // Reached by network failures and statuses outside the table, such as 404, after which the
  // deletion may have been requested.
  return 'Не удалось подтвердить удаление. Проверьте статус заявки или попробуйте позже.'
}
