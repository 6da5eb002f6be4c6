import { toast } from '@/ui/toast'

/** The outcome of a submission and its message for the client. */
export interface Report {
  /** "unknown": the service may have stored it, so don't resend. "failed": certainly not stored. */
  outcome: 'applied' | 'unknown' | 'failed'
  kind: keyof typeof toast
  text: string
}

/** All possible outcomes of submitting a client's pick from the library. */
export const FINDINGS = {
  beingSent: { outcome: 'unknown', kind: 'warning', text: 'Запись замены уже отправляется' },
  earlierOpen: {
    outcome: 'unknown',
    kind: 'warning',
    text: 'Сначала дождитесь уточнения предыдущей записи',
  },
  notKept: {
    outcome: 'failed',
    kind: 'error',
    text: 'Не удалось безопасно сохранить операцию на устройстве. Освободите место и повторите.',
  },
  applied: { outcome: 'applied', kind: 'success', text: 'Замена записана' },
  changed: {
    outcome: 'failed',
    kind: 'error',
    text: 'Сервер вернул другой результат. Показан фактически сохранённый результат.',
  },
  recordedElsewhere: {
    outcome: 'failed',
    kind: 'info',
    text: 'Для упражнения уже найден сохранённый результат. Показан результат сервера.',
  },
  conflict: {
    outcome: 'failed',
    kind: 'error',
    text: 'Для упражнения уже есть конфликтующий результат. Чтобы записать другую замену, сначала удалите его.',
  },
  conflictUnclear: {
    outcome: 'unknown',
    kind: 'warning',
    text: 'Конфликт получен, но результат пока не удалось уточнить. Повтор заблокирован.',
  },
  removed: {
    outcome: 'failed',
    kind: 'info',
    text: 'Старая замена уже удалена. Выберите упражнение заново.',
  },
  absent: {
    outcome: 'failed',
    kind: 'warning',
    text: 'Запись не найдена. Данные сохранены — можно отправить ещё раз.',
  },
  notLoaded: {
    outcome: 'unknown',
    kind: 'warning',
    text: 'Результат сохранён, но пока не загрузился. Повторная отправка заблокирована.',
  },
  unclear: {
    outcome: 'unknown',
    kind: 'warning',
    text: 'Не удалось уточнить результат. Повторная отправка пока заблокирована.',
  },
} as const satisfies Record<string, Report>

export type Finding = keyof typeof FINDINGS

export const tell = ({ kind, text }: Report): void => toast[kind](text)

/** Shows a message only for failures; the card itself shows recorded and unknown outcomes. */
export const tellWhatIsLeft = (finding: Finding): void => {
  if (FINDINGS[finding].outcome === 'failed') tell(FINDINGS[finding])
}
