/*
 * Gives and revokes a trainer's consents, and tells the page which change is running. A grant is
 * sent at once, while a revocation first asks for confirmation and warns of what will be deleted.
 * Revoking the consent to health data also makes the application forget the trainer's own
 * training.
 */
import { useQueryClient } from '@tanstack/vue-query'

import type { ConsentType } from '@/domain/consent'
import { useAuthStore } from '@/identity/authStore'
import { useGrantTrainerConsent, useRevokeTrainerConsent } from '@/identity/consent/queries'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'
import { forgetOwnTraining } from '@/workout/forgetOwnTraining'

const CONSENTS: Partial<Record<string, { label: string; warning: string }>> = {
  general_pd: {
    label: 'Обработка персональных данных',
    warning:
      'При отзыве согласия ваш аккаунт будет деактивирован, а данные удалены в течение 30 дней. Это действие необратимо.',
  },
  health_data: {
    label: 'Обработка данных о здоровье',
    warning:
      'При отзыве согласия данные персональных тренировок (вес, замеры, силовые показатели), ваш дневник питания и план питания будут удалены.',
  },
}

/**
 * A type without an entry above is shown by its own name.
 */
export const nameConsent = (type: string): string => CONSENTS[type]?.label ?? type

export function useConsentChanges() {
  const auth = useAuthStore()
  const queryClient = useQueryClient()
  const { confirm } = useConfirmDialog()
  const granting = useGrantTrainerConsent('Не удалось сохранить согласие')
  const revoking = useRevokeTrainerConsent(async (type) => {
    // Read when the callback runs and not during setup, so it belongs to the session of that
    // moment. Without a scope, nothing is forgotten here.
    const scope = auth.durableAuthorizationScopeId
    if (type === 'health_data' && scope) await forgetOwnTraining(queryClient, scope)
  })

  async function grant(type: ConsentType): Promise<void> {
    // One mutation serves all types, so while one consent is being given, a request to give any
    // other is ignored.
    if (granting.isPending.value) return
    await announce(granting.mutateAsync(type), 'Согласие дано')
  }

  async function revoke(type: ConsentType): Promise<void> {
    // Checked first, so that no dialog opens while a revocation is running.
    if (revoking.isPending.value) return
    const isConfirmed = await confirm({
      title: 'Отзыв согласия',
      description: CONSENTS[type]?.warning,
      confirmText: 'Отозвать согласие',
      variant: 'destructive',
    })
    if (isConfirmed) await announce(revoking.mutateAsync(type), 'Согласие отозвано')
  }

  return {
    grant,
    isGranting: granting.isPending,
    revoke,
    // The mutation keeps its variables after it has ended, so the type alone would go on matching;
    // the pending flag limits it to the running call.
    isRevoking: (type: ConsentType): boolean =>
      revoking.isPending.value && revoking.variables.value === type,
  }
}
