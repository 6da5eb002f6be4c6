/*
 * Holds a registration through an onboarding link: the entries, the current step, the start photos
 * and the sign-up, kept together under the link's id. Sending first uploads the photos still
 * outstanding and then submits the entries. That order matters, because the registration contains
 * the keys which the uploads return.
 */
import { computed, reactive, ref } from 'vue'

import { createKeeper } from '@/core/drafts'
import type { OnboardingRegistration, PublicOnboardingForm } from '@/domain/onboarding'
import { useConsentPolicy } from '@/identity/consent/policy'

import { onboardingLinksApi } from '../api'
import type { PublicCapability } from '../publicCapability'
import { beginAccount, toNewAccount } from '../sign-up/account'
import { useSignUp } from '../sign-up/useSignUp'
import { listAnswers, type Answers } from './answers'
import { useStartPhotos } from './useStartPhotos'

/**
 * A function, so that each form gets its own `answers` object. The account's fields lie beside the
 * others, which lets `entered` itself serve as the account.
 */
const begin = () => ({
  firstName: '',
  lastName: '',
  goalId: 1,
  levelId: 1,
  age: null as number | null,
  height: null as number | null,
  startWeight: null as number | null,
  /** One per line. */
  contraindications: '',
  ...beginAccount(),
  answers: {} as Answers,
})

export type JoinEntries = ReturnType<typeof begin>

/**
 * Blank lines are dropped: "asthma", an empty line and " knee " become two items.
 */
const listLines = (text: string): string[] =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)

/**
 * Undefined fields are left out of JSON, so an empty list isn't sent at all.
 */
const unlessEmpty = <Item>(items: Item[]): Item[] | undefined =>
  items.length > 0 ? items : undefined

function createJoinForm(link: PublicCapability) {
  const entered = reactive(begin())
  const untouched = JSON.stringify(entered)
  const step = ref(0)
  const { data: policy } = useConsentPolicy()
  const signUp = useSignUp<PublicOnboardingForm>({
    kind: 'onboarding',
    link,
    load: onboardingLinksApi.getForm,
    account: entered,
    // Covers the entries including the answers, but neither the photos nor the current step.
    isChanged: () => JSON.stringify(entered) !== untouched,
    failure: 'Не удалось отправить данные. Попробуйте ещё раз.',
  })
  // A failed upload is explained in the same place as a refused registration.
  const photos = useStartPhotos(link, (text) => (signUp.refusal.value = text))

  function toRegistration(): OnboardingRegistration {
    const { firstName, lastName, goalId, levelId, age, height, startWeight } = entered
    // A form without questions sends no `answers` field; one whose questions were all left blank
    // sends an empty list.
    const questions = unlessEmpty(signUp.form.value?.questions ?? [])
    const answers =
      questions &&
      listAnswers(questions, entered.answers).map(({ question, text }) => ({
        questionId: question.id,
        answerText: text,
      }))
    // The id must be the one the photos were uploaded with. For age, height and weight, `||`
    // leaves out 0 as well as null.
    return {
      uploadAttemptId: link.id,
      firstName: firstName.trim(),
      lastName: lastName.trim() || undefined,
      goalId,
      levelId,
      age: age || undefined,
      height: height || undefined,
      startWeight: startWeight || undefined,
      contraindications: unlessEmpty(listLines(entered.contraindications)),
      ...toNewAccount(entered, policy.value),
      answers,
      photos: unlessEmpty(photos.read()),
    }
  }

  const isSendingPhotos = ref(false)
  async function sendPhotos(): Promise<boolean> {
    isSendingPhotos.value = true
    try {
      // Without `await`, `finally` would clear the flag while the photos are still being sent.
      return await photos.slots.sendLoose()
    } finally {
      isSendingPhotos.value = false
    }
  }

  return {
    entered,
    step,
    photos,
    signUp,
    isSendingPhotos,
    isSending: computed(() => isSendingPhotos.value || signUp.isSending.value),
    async send(): Promise<void> {
      // Ignores a second press during the upload, and asks `mayBegin` before any photo is sent.
      if (isSendingPhotos.value || !signUp.mayBegin()) return
      if (await sendPhotos()) {
        // `toRegistration` runs after the upload, so it finds the keys of the photos just sent.
        await signUp.register(() => onboardingLinksApi.submitForm(link.code, toRegistration()))
      } else {
        // A failed upload may already have given its reason; this general text fills in only if
        // there is none.
        signUp.refusal.value ||= 'Не все фото загружены. Отправьте ещё раз или удалите их.'
      }
    },
  }
}

export type JoinForm = ReturnType<typeof createJoinForm>

const useKept = createKeeper<JoinForm>('join forms', ({ signUp }) => signUp.isWorthKeeping())

/** The form's state is kept when the page is left, since people open the legal texts linked below it. */
export const useJoinForm = (link: PublicCapability): JoinForm =>
  useKept(link.id, () => createJoinForm(link))
