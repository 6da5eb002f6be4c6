/*
 * Reads the trainer's onboarding links and changes them through useWrite, with both writes naming
 * the same keys as stale. They differ in what follows a lost answer: creation looks for the new
 * link in the list, deactivation is sent again.
 */
import { useQuery, useQueryClient } from '@tanstack/vue-query'

import { useNewRecord } from '@/core/newRecords'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { countLinkDaysLeft } from '@/domain/onboarding'
import type { QuestionnaireTemplateSummary } from '@/domain/questionnaire'

import { onboardingLinksApi } from './api'

/** Days by which the device's clock may be wrong; the lives of links differ by more. */
const CLOCK_DIFFERENCE = 2

const listStale = () => [queryKeys.onboardingLinks.all()]

export const useOnboardingLinks = () =>
  useQuery({
    queryKey: queryKeys.onboardingLinks.list(),
    queryFn: ({ signal }) => onboardingLinksApi.getLinks(signal),
  })

/**
 * A listed link carries the questionnaire's name but the input only its id, so the name comes from
 * the cached templates; if they aren't cached, a link with a questionnaire is not recognised.
 * Missing and empty titles count as equal, as do missing and zero maxUses. With expiryDays 30, a
 * link with 28 to 32 days left matches.
 */
export function useCreateOnboardingLink() {
  const queryClient = useQueryClient()
  const nameQuestionnaire = (id: string | undefined): string | undefined =>
    queryClient
      .getQueryData<QuestionnaireTemplateSummary[]>(queryKeys.questionnaires.templates())
      ?.find((template) => template.id === id)?.name

  return useWrite({
    write: useNewRecord({
      send: onboardingLinksApi.createLink,
      toKey: queryKeys.onboardingLinks.list,
      // Asks the service, not the query cache, which may be older than the lost request.
      list: () => onboardingLinksApi.getLinks(),
      isIt: (link, { title, questionnaireTemplateId, maxUses, expiryDays }) =>
        (link.title ?? '') === (title ?? '') &&
        (link.questionnaireTemplateName ?? undefined) ===
          nameQuestionnaire(questionnaireTemplateId) &&
        (link.maxUses ?? 0) === (maxUses ?? 0) &&
        Math.abs(countLinkDaysLeft(link.expiryDate, new Date()) - expiryDays) <= CLOCK_DIFFERENCE,
    }),
    ifLost: 'looksItself',
    listStale,
    failure: 'Не удалось создать ссылку',
  })
}

/**
 * A repeat ends in the same state, whereas repeating a creation could leave two links.
 */
export const useDeactivateOnboardingLink = () =>
  useWrite({
    write: onboardingLinksApi.deactivateLink,
    ifLost: 'sendAgain',
    listStale,
    failure: 'Не удалось деактивировать ссылку',
  })
