/** The imports of the pages in the client's area. */
export const modules = {
  // The values are functions, so importing this table fetches no component; the browser asks for a
  // file when its function is first called. Keep the path a literal string inside `import()`,
  // since the bundler has to read it at build time to split the component into a file of its own.
  ClientLayout: () => import('../client/ClientLayout.vue'),
  RestTimer: () => import('../RestTimer.vue'),
  ClientHomePage: () => import('@/home/ClientHomePage.vue'),
  RecordStepsDialog: () => import('@/home/RecordStepsDialog.vue'),
  RecordWeightDialog: () => import('@/home/RecordWeightDialog.vue'),
  ClientTrainingPage: () => import('@/workout/training/ClientTrainingPage.vue'),
  ClientTrainingHistoryPage: () => import('@/workout/training/ClientTrainingHistoryPage.vue'),
  ClientFeedbackPage: () => import('@/workout/training/ClientFeedbackPage.vue'),
  ClientTrainingDayPage: () => import('@/workout/training/ClientTrainingDayPage.vue'),
  // Lies in the same folder as the trainer's `WorkoutPage`, so a move of that folder touches this
  // table and trainerModules.ts alike.
  ClientWorkoutPage: () => import('@/workout/screen/ClientWorkoutPage.vue'),
  ClientCheckinPage: () => import('@/checkins/wizard/ClientCheckinPage.vue'),
  ClientNutritionPage: () => import('@/nutrition/my/ClientNutritionPage.vue'),
  ClientProgressPage: () => import('@/progress/my/ClientProgressPage.vue'),
  ClientNotificationsPage: () => import('@/notifications/center/ClientNotificationsPage.vue'),
  ClientProfilePage: () => import('@/settings/profile/ClientProfilePage.vue'),
}
