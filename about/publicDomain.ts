import { settings } from '@/core/settings'

/** The public address without "https://". */
export const publicDomain = new URL(settings.publicOrigin).host
