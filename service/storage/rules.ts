/**
 * Says for each upload category which content types are accepted and how large a file may be.
 * Grants check requests against this table and take the extension of the key from it.
 */
const MEBIBYTE = 1024 * 1024

export interface UploadRule {
  /** File extensions by accepted content type. */
  extensions: Record<string, string>
  /**
   * The largest accepted size, inclusive.
   */
  maxBytes: number
}

const image: UploadRule = {
  extensions: { 'image/jpeg': 'jpg', 'image/png': 'png', 'image/webp': 'webp' },
  maxBytes: 5 * MEBIBYTE,
}

const video: UploadRule = {
  extensions: { 'video/mp4': 'mp4', 'video/quicktime': 'mov' },
  maxBytes: 200 * MEBIBYTE,
}

const audio: UploadRule = {
  extensions: {
    'audio/mpeg': 'mp3',
    'audio/mp4': 'm4a',
    'audio/webm': 'webm',
    'audio/ogg': 'ogg',
  },
  maxBytes: 20 * MEBIBYTE,
}

const spreadsheet: UploadRule = {
  extensions: {
    'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet': 'xlsx',
    'application/vnd.ms-excel': 'xls',
    'text/csv': 'csv',
  },
  maxBytes: 10 * MEBIBYTE,
}

/**
 * `satisfies` checks the entries but keeps their exact names, from which `UploadCategory` is
 * derived; a type annotation would widen them to any string. Entries may narrow a shared rule:
 * `logo` accepts the same formats as `image`, but 2 MiB instead of 5.
 */
export const uploadRules = {
  'workout-video': video,
  'feedback-video': video,
  'checkin-video': video,
  'exercise-video': video,
  'photo-guide-video': { extensions: { 'video/mp4': 'mp4' }, maxBytes: 50 * MEBIBYTE },
  'feedback-audio': audio,
  'feedback-photo': image,
  'checkin-photo': image,
  'progress-photo': image,
  'photo-guide-image': image,
  avatar: image,
  logo: { ...image, maxBytes: 2 * MEBIBYTE },
  screenshot: image,
  'label-photo': { ...image, maxBytes: 3 * MEBIBYTE },
  attachment: spreadsheet,
} satisfies Record<string, UploadRule>

export type UploadCategory = keyof typeof uploadRules

export const FEEDBACK_MEDIA = ['feedback-video', 'feedback-audio', 'feedback-photo'] as const
