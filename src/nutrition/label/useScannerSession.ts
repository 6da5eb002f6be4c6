/*
 * Creates a session on the service as soon as the composable is called, and cancels it on `close`
 * or when the scope is disposed. `signal` aborts on closing or together with the identity signal;
 * the label composables use it to stop their work. They also share `info` and `fault` for their
 * messages.
 */
import { onScopeDispose, readonly, ref } from 'vue'

import { ApiError, ExplainedError } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'

import { foodScannerApi } from './foodScannerApi'

const NO_ACCESS = 'Доступ к публикации через сканер отозван. Новые снимки не отправлены.'

function describeFault(error: unknown, fallback: string): string {
  if (error instanceof ExplainedError) return error.message
  return error instanceof ApiError && error.status === 403 ? NO_ACCESS : fallback
}

/**
 * Failures are swallowed because callers don't wait for the result.
 */
const cancel = (sessionId: string) => foodScannerApi.cancel(sessionId).catch(() => undefined)

/** The service's session for one opening of the scanner. `close` ends it. */
export function useScannerSession() {
  const id = ref<string>()
  const isCreating = ref(false)
  const info = ref('')
  const fault = ref('')
  const closing = new AbortController()
  const signal = AbortSignal.any([closing.signal, getIdentitySignal()])

  /** Failures after closing the scanner aren't shown. */
  function fail(error: unknown, fallback: string): void {
    if (signal.aborted) return
    info.value = ''
    fault.value = describeFault(error, fallback)
  }

  async function open(): Promise<void> {
    if (!navigator.onLine) {
      fault.value = 'Сканер КБЖУ работает только онлайн.'
      return
    }
    isCreating.value = true
    try {
      const { sessionId } = await foodScannerApi.createSession()
      // If the scanner was closed during the creation, `close` had no id to cancel, so the late
      // session is cancelled here.
      if (signal.aborted) return void cancel(sessionId)
      id.value = sessionId
      info.value = 'Сессия защищена. Можно сделать первый снимок.'
    } catch (error) {
      fail(error, 'Не удалось открыть защищённую сессию сканера. Проверьте интернет и доступ.')
    } finally {
      isCreating.value = false
    }
  }

  function close(): void {
    if (id.value) void cancel(id.value)
    // Without the id, a second call, such as the one on disposal, doesn't cancel again.
    id.value = undefined
    closing.abort()
  }

  void open()
  onScopeDispose(close)
  return { id: readonly(id), isCreating: readonly(isCreating), info, fault, fail, signal, close }
}

export type ScannerSession = ReturnType<typeof useScannerSession>
