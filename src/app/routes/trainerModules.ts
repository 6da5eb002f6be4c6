/** Where the pages of the trainer's area lie. */
export const modules = {
  // The keys are the names that trainer.ts passes to `page`, so rename them in both files. Since
  // each value is a function, loading this table doesn't load the pages themselves.
  AppLayout: () => import('../trainer/AppLayout.vue'),
  DashboardPage: () => import('@/dashboard/DashboardPage.vue'),
  WorkoutLaunchPage: () => import('@/workout/launch/WorkoutLaunchPage.vue'),
  ClientsPage: () => import('@/roster/ClientsPage.vue'),
  AtRiskClientsPage: () => import('@/dashboard/signals/AtRiskClientsPage.vue'),
  RedFlagsCatalogPage: () => import('@/dashboard/catalogue/RedFlagsCatalogPage.vue'),
  WorkoutPage: () => import('@/workout/screen/WorkoutPage.vue'),
  ProgramsPage: () => import('@/programs/hub/ProgramsPage.vue'),
  ProgramEditorPage: () => import('@/programs/template/ProgramEditorPage.vue'),
  ExercisesPage: () => import('@/exercises/ExercisesPage.vue'),
  SettingsPage: () => import('@/settings/SettingsPage.vue'),
  // routes.test.ts mocks this path and that of `ClientOverviewTab`. If either file moves, change
  // the path there as well, or the test will import the real component with all its dependencies.
  ClientCardPage: () => import('@/client-card/ClientCardPage.vue'),
  NotReadyTab: () => import('@/ui/NotReadyTab.vue'),
  ClientOverviewTab: () => import('@/client-card/overview/ClientOverviewTab.vue'),
  ClientProgramTab: () => import('@/client-card/ClientProgramTab.vue'),
  ClientSignalsTab: () => import('@/dashboard/signals/ClientSignalsTab.vue'),
}
