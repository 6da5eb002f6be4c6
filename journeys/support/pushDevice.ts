/*
 * Registers a device for a person's pushes, and reads the pushes sent to it from a stream that
 * stays open while the caller iterates.
 */
import { readBody } from './answers'
import type { Session } from './session'

interface Registration {
  registrationId: string
  restTimerRevision: number
}

export const registerDevice = (person: Session, token: string) =>
  readBody<Registration>(
    person.post('notifications/push-tokens', { token, platformValue: 1, userAgent: 'Тест' }),
  )

/** The pushes that a device receives. */
export async function* readPushes(address: string): AsyncGenerator<Record<string, string>> {
  const { body } = await fetch(address)
  for await (const chunk of body ?? []) {
    // Takes only the `data:` lines of the event stream; other lines are skipped.
    for (const [, push = ''] of new TextDecoder().decode(chunk).matchAll(/^data: (.*)$/gm)) {
      yield JSON.parse(push).data
    }
  }
}
