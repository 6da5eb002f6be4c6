import { isOffline } from '@/core/connectivity'
import { hasUnsafeWork } from '@/core/unsafeWork'

import { callToast } from '../toaster'
import { scheduleBootstrapReload } from './bootstrapReload'
import { isChunkLoadError } from './chunkErrors'

/**
 * The server may have moved on to another release: a reload brings its modules. Where a reload has
 * not helped, or would cost the user something, they decide themselves.
 */
export function recoverFromMissingModule(error: unknown, path: string): void {
  if (!navigator.onLine || isOffline() || !isChunkLoadError(error)) return
  // With a fragment the browser might only scroll; alone, a path like "//host" would name another host.
  const reload = (): void => location.assign(location.origin + path.replace(/#.*$/, ''))
  if (!hasUnsafeWork() && scheduleBootstrapReload('chunk-error', reload)) return
  callToast((toast) =>
    toast.error('Не удалось открыть раздел', {
      id: 'palvano-runtime-recovery',
      description: 'Перезагрузите приложение безопасным способом и повторите переход.',
      duration: Infinity,
      action: { label: 'Перезагрузить', onClick: reload },
    }),
  )
}
