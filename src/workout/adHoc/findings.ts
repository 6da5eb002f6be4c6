import { toast } from '@/ui/toast'

/** "unknown": the service may have it, so nothing is sent again. "failed": it has not this one. */
export type Outcome = 'applied' | 'unknown' | 'failed'

interface Message {
  outcome: Outcome
  kind: keyof typeof toast
  text: string
}

/** What can come to light of a free substitution that was sent, or was to be. */
const FINDINGS = {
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
} as const satisfies Record<string, Message>

export type Finding = keyof typeof FINDINGS

export function tell(finding: Finding): Outcome {
  const { outcome, kind, text } = FINDINGS[finding]
  toast[kind](text)
  return outcome
}

/** The card shows by itself what is recorded, and what is still open. */
export const tellWhatIsLeft = (finding: Finding): void => {
  if (FINDINGS[finding].outcome === 'failed') tell(finding)
}
