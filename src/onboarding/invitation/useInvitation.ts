import { useTimeoutFn } from '@vueuse/core'
import { reactive, watch } from 'vue'

import { createKeeper } from '@/core/drafts'
import type { PublicInvitation } from '@/domain/invitation'
import { useConsentPolicy } from '@/identity/consent/policy'

import { publicInvitationsApi } from '../api'
import type { PublicCapability } from '../publicCapability'
import { beginAccount, toNewAccount } from '../sign-up/account'
import { useSignUp } from '../sign-up/useSignUp'

function createInvitation(link: PublicCapability) {
  const account = reactive(beginAccount())
  const untouched = JSON.stringify(account)
  const { data: policy } = useConsentPolicy()
  const signUp = useSignUp<PublicInvitation>({
    kind: 'invitation',
    link,
    load: publicInvitationsApi.getInvitation,
    account,
    isChanged: () => JSON.stringify(account) !== untouched,
    failure: 'Не удалось создать аккаунт. Попробуйте ещё раз.',
  })
  return {
    account,
    signUp,
    accept: (): Promise<void> =>
      signUp.register(() =>
        publicInvitationsApi.acceptInvitation(link.code, toNewAccount(account, policy.value)),
      ),
  }
}

export type InvitationForm = ReturnType<typeof createInvitation>

const useKept = createKeeper<InvitationForm>('invitations', ({ signUp }) => signUp.isWorthKeeping())

/** How long people see that it went well before the way to their account begins by itself. */
const PAUSE = 1200

/** What is entered outlives the page: people go and read the legal texts below it. */
export function useInvitation(link: PublicCapability): InvitationForm {
  const invitation = useKept(link.id, () => createInvitation(link))
  const { outcome, openClientApp } = invitation.signUp
  const { start } = useTimeoutFn(openClientApp, PAUSE, { immediate: false })
  watch(outcome, () => outcome.value === 'done' && start(), { immediate: true })
  return invitation
}
