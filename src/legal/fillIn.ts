/*
 * Fills legal texts with the installation's details; a mark with an unknown name stays as it is.
 */
import { getAppOrigin, operator, settings, uploader } from '@/core/settings'

/**
 * Collected once on import. On equal names the later entry wins.
 */
const details: Record<string, string> = {
  ...operator,
  ...uploader,
  serviceAddress: getAppOrigin(),
  email: settings.supportEmail,
  messengerUrl: settings.messengerUrl,
  messengerHandle: settings.supportMessengerHandle,
}

/** Replaces {{name}} by the installation's setting of that name. */
export const fillIn = (markdown: string): string =>
  markdown.replaceAll(/\{\{(\w+)\}\}/g, (mark, name: string) => details[name] ?? mark)
