import { settings } from '@/core/settings'

/** As people type it. */
export const publicDomain = new URL(settings.publicOrigin).host
