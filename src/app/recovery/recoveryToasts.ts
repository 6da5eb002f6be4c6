import type { ExternalToast } from 'vue-sonner'

import { canAutoReload, hasOpenDialog } from '@/core/canAutoReload'
import { toast } from '@/ui/toast'

import type { RecoveryAction, RecoveryBlockReason } from './outcomes'

/**
 * Where messages follow each other, one at a time, until the user takes them away. What is on its way
 * out, a while later in a tab out of sight, would take a new one of its id along.
 */
class Place {
  #id: string
  #count = 0
  #content: 'nothing' | 'work' | 'failure' | 'offer' = 'nothing'

  constructor(readonly name: string) {
    this.#id = name
  }

  get hasFailure(): boolean {
    return this.#content === 'failure'
  }

  readonly #leave = ({ id }: { id: string | number }): void => {
    if (id !== this.#id) return
    this.#id = `${this.name}-${++this.#count}`
    this.#content = 'nothing'
  }

  show(kind: 'info' | 'warning' | 'error', title: string, options: ExternalToast = {}): void {
    this.#content = kind === 'info' ? 'offer' : 'failure'
    const empty = { description: undefined, action: undefined }
    const lasting = { id: this.#id, duration: Infinity, onDismiss: this.#leave }
    toast[kind](title, { ...empty, ...options, ...lasting })
  }

  clear(): void {
    toast.dismiss(this.#id)
    this.#leave({ id: this.#id })
  }

  /** Tells that something happens until it has an outcome, which may take the place of that. */
  async runVisibly(action: RecoveryAction): Promise<void> {
    this.show('info', 'Обновляем приложение…')
    this.#content = 'work'
    const outcome = await action()
    if (outcome !== 'reloading' && this.#content === 'work') this.clear()
    if (outcome !== 'deferred') return
    if (!navigator.onLine)
      toast.warning('Нет подключения к интернету. Обновите, когда связь появится')
    else if (!canAutoReload()) {
      toast.warning('Сначала сохраните изменения или дождитесь завершения загрузки')
    }
  }
}

const section = new Place('palvano-runtime-recovery')
/** For a new release: the offer, then what became of it. */
const update = new Place('palvano-app-update')

/** What the last offer does, also after its toast was closed. */
let held: RecoveryAction | null = null
/** A section could not be opened, and no other page has been since. */
let isSectionMissing = false

const pressable = (label: string, place: Place, action: RecoveryAction) => ({
  label,
  onClick(event: MouseEvent): void {
    event.preventDefault() // the toast stays for what happens next
    held = null
    void place.runVisibly(action)
  },
})

function showOffer(action: RecoveryAction): void {
  if (isSectionMissing) {
    update.clear()
    section.show('error', 'Не удалось открыть раздел', {
      description: 'Перезагрузите приложение безопасным способом и повторите переход.',
      action: pressable('Перезагрузить', section, action),
    })
  } else {
    update.show('info', 'Приложение нужно обновить', {
      description: 'Сохраните незавершённые изменения, затем обновите приложение.',
      action: pressable('Обновить', update, action),
    })
  }
}

/** Whoever has closed the offer is not asked again, unless a section fails. */
export function offerReload(action: RecoveryAction): void {
  if (!held || isSectionMissing) showOffer(action)
  held = action
}

export function offerUpdate(apply: RecoveryAction): void {
  if (update.hasFailure) return // it has the same button
  update.show('info', 'Доступна новая версия Palvano', {
    action: pressable('Обновить', update, apply),
  })
}

export function withdrawUpdate(): void {
  held = null
  update.clear()
}

export function showBlock(reason: RecoveryBlockReason): void {
  console.warn('[pwa] Runtime recovery paused:', reason)
  if (isSectionMissing) return
  if (reason === 'waiting-service-worker-withdrawn') withdrawUpdate()
  else if (reason.startsWith('persistent-')) {
    update.show('warning', 'Автообновление остановлено', {
      description:
        'Закройте Palvano и откройте снова. Повторная автоперезагрузка заблокирована для защиты данных.',
    })
  } else {
    update.show('warning', 'Не удалось обновить приложение', {
      description:
        'Повторите действие. Если ошибка останется, полностью закройте Palvano и откройте снова.',
      action: held ? pressable('Обновить', update, held) : undefined,
    })
  }
}

/** It can wait: on phones it would lie over the buttons of a dialog. */
export function showOfflineReady(): void {
  if (hasOpenDialog()) setTimeout(showOfflineReady, 1000)
  else toast.success('Приложение готово работать offline')
}

/** Until it has an outcome, the user sees that something happens. */
export function recoverVisibly(recover: RecoveryAction): void {
  isSectionMissing = true
  void section.runVisibly(recover)
}

export function forgetSection(): void {
  isSectionMissing = false
}
