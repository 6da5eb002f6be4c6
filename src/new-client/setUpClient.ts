import { effectScope, onScopeDispose } from 'vue'

import { ApiError, getErrorMessage } from '@/core/errors'
import { getIdentitySignal, isRequestIdentityChangedError } from '@/core/identityChange'
import { guardInput } from '@/core/inputAtRisk'
import { beginUnsafeWork } from '@/core/unsafeWork'
import { toast } from '@/ui/toast'

import type { SetupPart } from './setupParts'

export interface Newcomer {
  id: string
  name: string
}

/** Warns before the page is closed while parts are unsent, as they exist only here. */
function holdPage(): () => void {
  const scope = effectScope(true)
  scope.run(() => {
    onScopeDispose(beginUnsafeWork())
    guardInput(() => true)
  })
  return () => scope.stop()
}

interface Failure {
  part: SetupPart
  error: unknown
}

/** Whether the service refused the request, so that sending it again may not help. */
const isRefusal = (error: unknown): boolean => error instanceof ApiError && error.status < 500

/** Shows a lasting toast with a button that retries the failed parts, on any page. */
function showFailures(client: Newcomer, done: readonly string[], failures: Failure[]): void {
  const id = crypto.randomUUID()
  const parts = failures.map(({ part }) => part)
  const names = parts.map(({ name }) => name).join(', ')
  const refusals = failures.map(({ error }) => error).filter(isRefusal)
  const reasons = new Set(refusals.map((error) => getErrorMessage(error)))
  const release = holdPage()
  const signal = getIdentitySignal()
  signal.addEventListener('abort', () => toast.dismiss(id), { once: true })

  toast.warning([...done, `Ошибка: ${names}`].join('. '), {
    id,
    description: [client.name, ...reasons].join(' · '),
    duration: Infinity,
    onDismiss: release,
    action: {
      label: 'Повторить',
      async onClick() {
        release()
        toast.info(`Повторяем: ${names}`, { id: `${id}-again`, duration: Infinity })
        await setUpClient(client, parts).finally(() => toast.dismiss(`${id}-again`))
      },
    },
  })
}

/** Sends the parts one after another and shows one message for all of them. */
export async function setUpClient(
  client: Newcomer,
  parts: readonly SetupPart[],
  doneBefore: readonly string[] = [],
): Promise<void> {
  const done = [...doneBefore]
  const failures: Failure[] = []
  const release = holdPage()
  try {
    for (const part of parts) {
      try {
        await part.send(client.id)
        done.push(part.done)
      } catch (error) {
        if (isRequestIdentityChangedError(error)) throw error
        failures.push({ part, error })
      }
    }
  } finally {
    release()
  }
  if (failures.length > 0) showFailures(client, done, failures)
  else toast.success(done.join('. '))
}
