import { START_LOCATION, type NavigationGuardWithThis, type RouteRecordRaw } from 'vue-router'

import { openInNativeBrowser } from '@/core/nativeBrowser'
import { isNative } from '@/core/platform'
import { getAppOrigin } from '@/core/settings'
import { NO_TRAINER_PATH } from '@/identity/navigation'
import { storePublicCapability, type PublicCapabilityKind } from '@/onboarding/publicCapability'

import { loadRouteComponent } from '../lazyRoute'
import { createAreaLoader } from './areaLoader'
import { toRouteRecord, type PageRoute } from './pages'

export const loadPublicArea = () => import('./publicModules')

const page = createAreaLoader(loadPublicArea)

const pages: PageRoute[] = [
  {
    path: '/account-deletion/confirmed',
    name: 'account-deletion-confirmed',
    title: 'Удаление аккаунта',
    load: page('AccountDeletionConfirmedPage'),
  },
  {
    path: '/account-deletion/status',
    name: 'account-deletion-status',
    title: 'Статус удаления',
    load: page('AccountDeletionStatusPage'),
  },
  {
    path: '/welcome',
    name: 'welcome',
    title: 'Palvano',
    load: () => import('@/welcome/LandingPage.vue'),
  },
  {
    path: '/invite',
    name: 'invitation',
    title: 'Приглашение',
    load: page('InvitationPage'),
  },
  { path: '/join', name: 'onboarding', title: 'Онбординг', load: page('OnboardingPage') },
  {
    path: '/support',
    name: 'support',
    title: 'Поддержка',
    load: page('SupportPage'),
  },
  {
    path: '/licenses',
    name: 'licenses',
    title: 'Открытые лицензии',
    load: page('OpenSourceLicensesPage'),
  },
]

const legalDocuments = [
  { legalDoc: 'terms', title: 'Оферта' },
  { legalDoc: 'privacy', title: 'Политика конфиденциальности' },
  { legalDoc: 'dpa', title: 'Обработка данных' },
  { legalDoc: 'cookies', title: 'Cookie' },
] as const

/** Moves the secret code of a link to storage, so that it isn't left in the address bar or the history. */
const codeLink = (
  name: string,
  title: string,
  kind: PublicCapabilityKind,
  path: string,
): RouteRecordRaw => ({
  path: `${path}/:code`,
  name,
  meta: { title, public: true },
  redirect({ params }) {
    storePublicCapability(kind, params.code)
    return path
  },
})

/** The public page is a document of its own, outside the application. */
const leaveForPublicPage: NavigationGuardWithThis<undefined> = (
  { path, fullPath, query, hash },
  from,
) => {
  const address = fullPath.replace(/^\/about\/?/i, '/about/')
  if (isNative()) {
    void openInNativeBrowser(getAppOrigin() + address)
    return false
  }
  const isFirstPage = from === START_LOCATION
  if (isFirstPage && path === '/about/') {
    // The server has no such page and answered with the application: another try would reload it for ever.
    return { name: 'not-found', params: { pathMatch: ['about', ''] }, query, hash }
  }
  if (isFirstPage) location.replace(address)
  else location.assign(address)
  // The navigation ends with the document, which the back button may bring back as it was.
  return new Promise<false>((resolve) =>
    window.addEventListener('pagehide', () => resolve(false), { once: true }),
  )
}

export const publicRoutes: RouteRecordRaw[] = [
  ...pages.map(toRouteRecord),
  ...legalDocuments.map(({ legalDoc, title }) => {
    const load = page('LegalDocumentPage')
    const record = toRouteRecord({ path: `/${legalDoc}`, name: legalDoc, title, load })
    return { ...record, meta: { ...record.meta, legalDoc } }
  }),
].map((record) => ({ ...record, meta: { ...record.meta, public: true } }))

publicRoutes.push(
  codeLink('invitation-code', 'Приглашение', 'invitation', '/invite'),
  codeLink('onboarding-code', 'Онбординг', 'onboarding', '/join'),
  {
    path: '/about', // like all paths in any letters, with or without a slash at the end
    name: 'about',
    component: { render: () => null },
    meta: { title: 'О Palvano', public: true },
    beforeEnter: leaveForPublicPage,
  },
  {
    path: NO_TRAINER_PATH,
    name: 'no-trainer',
    component: loadRouteComponent(page('NoTrainerPage')),
    meta: { title: 'Нет тренера' },
    // On a direct visit, redirect to the client's area, since the client may have a trainer again.
    beforeEnter: ({ redirectedFrom }) => redirectedFrom !== undefined || '/c',
  },
  {
    path: '/:pathMatch(.*)*',
    name: 'not-found',
    component: loadRouteComponent(page('NotFoundPage')),
    meta: { title: 'Страница не найдена', public: true },
  },
)
