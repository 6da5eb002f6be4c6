/*
 * Keeps a row for each file attached to a client, pointing to its content by storage key.
 */
import type { ClientAttachment } from '@/domain/attachment'

import { table } from '../store'

export interface AttachmentRow extends ClientAttachment {
  clientId: string
  storageKey: string
}

export const attachments = table<AttachmentRow>('attachments')

/** The client's files, newest first. */
export function attachmentsOf(clientId: string): AttachmentRow[] {
  // ISO times sort correctly as text.
  return attachments
    .filter((attachment) => attachment.clientId === clientId)
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
}
