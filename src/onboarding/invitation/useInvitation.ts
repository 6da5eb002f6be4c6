/*
 * Runs the form in which an invited client creates an account. The entered account is shared with
 * `useSignUp`, which gets the loader and the failure text and carries out the registration. The
 * whole form is kept under the link's id, and once its outcome is 'done' the client app opens
 * after a short pause.
 */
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
    // Compares contents, so an entry that was typed and removed again counts as unchanged.
    isChanged: () => JSON.stringify(account) !== untouched,
    failure: 'Не удалось создать аккаунт. Попробуйте ещё раз.',
  })
  return {
    account,
    signUp,
    // The request is built inside the callback, so it takes the account and the policy as they are
    // when `register` calls it.
    accept: (): Promise<void> =>
      signUp.register(() =>
        publicInvitationsApi.acceptInvitation(link.code, toNewAccount(account, policy.value)),
      ),
  }
}

export type InvitationForm = ReturnType<typeof createInvitation>

const useKept = createKeeper<InvitationForm>('invitations', ({ signUp }) => signUp.isWorthKeeping())

/** Milliseconds for which the success message is shown before the sign-in opens. */
const PAUSE = 1200

/** The form's state is kept when the page is left, since people open the legal texts linked below it. */
export function useInvitation(link: PublicCapability): InvitationForm {
  const invitation = useKept(link.id, () => createInvitation(link))
  const { outcome, openClientApp } = invitation.signUp
  // Belongs to the component rather than to the kept form, so leaving the page cancels a running
  // pause.
  const { start } = useTimeoutFn(openClientApp, PAUSE, { immediate: false })
  // A kept form may already be 'done' when the page opens again; without `immediate` the pause
  // would then not start.
  watch(outcome, () => outcome.value === 'done' && start(), { immediate: true })
  return invitation
}
