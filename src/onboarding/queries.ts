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
  useWrite(onboardingLinksApi.createLink, listStale, null)

export const useDeactivateOnboardingLink = () =>
  useWrite(onboardingLinksApi.deactivateLink, listStale, 'Не удалось деактивировать ссылку')
