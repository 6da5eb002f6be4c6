import { getAppOrigin, operator, settings, uploader } from '@/core/settings'

const details: Record<string, string> = {
  ...operator,
  ...uploader,
  serviceAddress: getAppOrigin(),
  email: settings.supportEmail,
  messengerUrl: settings.messengerUrl,
  messengerHandle: settings.supportMessengerHandle,
}

/** Where a document says {{name}}, it says what this installation is set up with. */
export const fillIn = (markdown: string): string =>
  markdown.replaceAll(/\{\{(\w+)\}\}/g, (mark, name: string) => details[name] ?? mark)
