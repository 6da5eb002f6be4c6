import { Bell, Bot, Info, Palette, ScanLine, ShieldCheck, Sparkles, Stamp, User } from '@lucide/vue'
import type { Component, MaybeRefOrGetter } from 'vue'

import { isWeb } from '@/core/platform'
import { useAccountDeletionAvailability } from '@/identity/account-deletion/availability'
import { createPartOnDemand } from '@/ui/partOnDemand'

interface SettingsSection {
  /** The value of the URL parameter "section". */
  id: string
  label: string
  icon: Component
  panel: Component
  /** For sections that only some people have. Called once during the page's setup. */
  useIsOffered?: (isAddressed: () => boolean) => MaybeRefOrGetter<boolean>
}

/** Until the service has answered, the section is offered only if the address names it. */
function useIsDeletionOffered(isAddressed: () => boolean) {
  const { data } = useAccountDeletionAvailability()
  return () => data.value?.enabled ?? isAddressed()
}

/** In the order of the navigation. The first one is the default. */
export const SETTINGS_SECTIONS: readonly SettingsSection[] = [
  {
    id: 'profile',
    label: 'Профиль',
    icon: User,
    panel: createPartOnDemand(() => import('./profile/ProfileSettings.vue')),
  },
  {
    id: 'appearance',
    label: 'Внешний вид',
    icon: Palette,
    panel: createPartOnDemand(() => import('./AppearanceSettings.vue')),
  },
  {
    id: 'branding',
    label: 'Бренд',
    icon: Stamp,
    panel: createPartOnDemand(() => import('./branding/BrandingSettings.vue')),
  },
  {
    id: 'poses',
    label: 'Позы для фото',
    icon: ScanLine,
    panel: createPartOnDemand(() => import('./poses/PoseTemplatesSettings.vue')),
  },
  {
    id: 'demo-client',
    label: 'Демо-клиент',
    icon: Sparkles,
    panel: createPartOnDemand(() => import('./DemoClientSettings.vue')),
  },
  {
    id: 'consents',
    label: 'Данные и согласия',
    icon: ShieldCheck,
    panel: createPartOnDemand(() => import('./consents/ConsentsSection.vue')),
  },
  {
    id: 'notifications',
    label: 'Уведомления',
    icon: Bell,
    panel: createPartOnDemand(() => import('@/push/PushNotificationSettings.vue')),
  },
  {
    id: 'telegram',
    label: 'Telegram-бот',
    icon: Bot,
    panel: createPartOnDemand(() => import('@/settings/TrainerTelegramSettings.vue')),
  },
  {
    id: 'about',
    label: 'О приложении',
    icon: Info,
    panel: createPartOnDemand(() => import('./AboutSettings.vue')),
    useIsOffered: isWeb,
  },
  {
    id: 'account',
    label: 'Аккаунт',
    icon: User,
    panel: createPartOnDemand(() => import('./AccountSettings.vue')),
    useIsOffered: useIsDeletionOffered,
  },
]
