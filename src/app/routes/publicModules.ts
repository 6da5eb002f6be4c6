/** Where the public pages lie, but for the one that visitors begin with. */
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
