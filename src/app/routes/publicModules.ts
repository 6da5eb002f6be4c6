/** The imports of the public pages, except "/welcome", which is part of the entry script. */
export const modules = {
  AccountDeletionConfirmedPage: () =>
    import('@/identity/account-deletion/AccountDeletionConfirmedPage.vue'),
  AccountDeletionStatusPage: () =>
    import('@/identity/account-deletion/AccountDeletionStatusPage.vue'),
  InvitationPage: () => import('@/onboarding/invitation/InvitationPage.vue'),
  OnboardingPage: () => import('@/onboarding/join/OnboardingPage.vue'),
  SupportPage: () => import('@/support/SupportPage.vue'),
  LegalDocumentPage: () => import('@/legal/LegalDocumentPage.vue'),
  OpenSourceLicensesPage: () => import('@/legal/OpenSourceLicensesPage.vue'),
  NoTrainerPage: () => import('../NoTrainerPage.vue'),
  NotFoundPage: () => import('../NotFoundPage.vue'),
}
