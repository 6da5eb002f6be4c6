import { inject, type Component, type InjectionKey } from 'vue'

/** Components of the features that pages and layouts of the shell show; start-up hands them in. */
export interface FeatureComponents {
  /** The native apps for this device. */
  AppDownloadChoice?: Component
  /** The download section for browsers on Android; it decides itself whether to show. */
  AndroidPromoBanner?: Component
  /** The strip for browsers on iPhones and iPads; it decides itself whether to show. */
  IosAppStoreBanner?: Component
  /** Takes `collapsed`. */
  AppStoreSidebarLink?: Component
  NotificationBell?: Component
  ClientNotificationBell?: Component
  /** Takes `programId`, `dayId` and `date`, emits `dismiss`. */
  ContinueWorkoutBanner?: Component
}

export const FEATURE_COMPONENTS: InjectionKey<FeatureComponents> = Symbol('feature components')

export function useFeatureComponents(): FeatureComponents {
  return inject(FEATURE_COMPONENTS, {})
}
