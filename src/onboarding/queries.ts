import { useQuery } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { onboardingLinksApi } from './api'

const listStale = () => [queryKeys.onboardingLinks.all()]

export const useOnboardingLinks = () =>
  useQuery({
    queryKey: queryKeys.onboardingLinks.list(),
    queryFn: ({ signal }) => onboardingLinksApi.getLinks(signal),
  })

export const useCreateOnboardingLink = () =>
  useWrite({
    write: onboardingLinksApi.createLink,
    ifLost: 'looksItself',
    listStale,
    failure: null,
  })

export const useDeactivateOnboardingLink = () =>
  useWrite({
    write: onboardingLinksApi.deactivateLink,
    ifLost: 'looksItself',
    listStale,
    failure: 'Не удалось деактивировать ссылку',
  })
