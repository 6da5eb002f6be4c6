export interface AnnouncementImage {
  url: string
  altText: string
  isDecorative: boolean
  sortOrder: number
}

export interface AnnouncementAction {
  label: string
  url: string
  isExternal: boolean
}

/** News of the product, shown to one person at a time. */
export interface InAppAnnouncement {
  id: string
  /** Identifies one display of the announcement in the reports to the service. */
  attemptId: string
  title: string
  body: string
  images: AnnouncementImage[]
  action?: AnnouncementAction | null
}

/** How an announcement was closed; "interrupted" when the application had to do it. */
export const COMPLETION_KINDS = [
  'acknowledge',
  'cta',
  'closeButton',
  'backdrop',
  'escape',
  'interrupted',
] as const
export type AnnouncementCompletionKind = (typeof COMPLETION_KINDS)[number]
