/*
 * Asks for a reminder about a check-in and turns the answer into a toast. Failed requests end
 * quietly here, and the wording comes from a function that neither sends nor shows anything, so it
 * can be tested alone.
 */
import { formatDateTime } from '@/core/format'
import type { CheckinReminderResult } from '@/domain/checkin'
import { useRemindCheckIn } from '@/notifications/queries'
import { toast } from '@/ui/toast'

interface Outcome {
  kind: 'info' | 'success'
  text: string
}

function describeChannel(channel: string | undefined): string {
  if (!channel) return ''
  // Any name other than this exact one reads as push.
  return channel === 'Telegram' ? ' в Telegram' : ' через push'
}

export function describeReminderOutcome({
  outcome,
  nextAllowedAtUtc,
  scheduledForUtc,
  channel,
}: CheckinReminderResult): Outcome {
  switch (outcome) {
    case 'Cooldown':
      return {
        kind: 'info',
        text: nextAllowedAtUtc
          ? `Повторно можно напомнить ${formatDateTime(nextAllowedAtUtc)}`
          : 'Напоминание уже отправляли недавно',
      }
    case 'InAppOnly':
      return {
        kind: 'info',
        text: 'Внешний канал не подключён — клиент увидит задачу при входе',
      }
    case 'Scheduled':
      return {
        kind: 'info',
        text: scheduledForUtc
          ? `Не удалось отправить сразу — повторим ${formatDateTime(scheduledForUtc)}`
          : 'Не удалось отправить сразу — доставка будет повторена автоматически',
      }
    // Takes any other outcome as sent, including a known one written in another case.
    default:
      return { kind: 'success', text: `Напоминание отправлено${describeChannel(channel)}` }
  }
}

/** Sends reminders one at a time and shows the result. */
export function useReminder() {
  const { mutateAsync, isPending, variables } = useRemindCheckIn()

  async function remind(checkinId: string): Promise<void> {
    const result = await mutateAsync(checkinId).catch(() => undefined) // its error is shown already
    if (!result) return
    const { kind, text } = describeReminderOutcome(result)
    toast[kind](text)
  }

  // The id stays set after the answer, so it points to a reminder under way only together with
  // isReminding.
  return { remind, isReminding: isPending, remindedId: variables }
}
