import { settings } from '@/core/settings'

/** Without the protocol. */
export const publicDomain = new URL(settings.publicOrigin).host
