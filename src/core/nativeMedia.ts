import { createNativeDoor } from './nativeDoor'

/** A video or audio file in the native shell's own storage; the page never reads its content. */
export interface StagedMediaFile {
  stagedId: string
  name: string
  size: number
  mimeType: string
}

type Choice = StagedMediaFile | { cancelled: unknown }

/**
 * Records or picks videos and audio files. They stay in the shell's storage until they are uploaded or
 * released.
 */
export interface NativeMedia {
  captureVideo: (options: { maxDurationSeconds: number }) => Promise<Choice>
  pickVideo: () => Promise<Choice>
  pickFile: (options: { types: string[] }) => Promise<Choice>
  release: (options: { stagedId: string }) => Promise<unknown>
  cleanupOrphans: (options: { olderThanHours: number }) => Promise<unknown>
}

export interface NativeUploadEvent {
  /** The upload's id. */
  id: string
  /** Needed to acknowledge the event. Only events that end an upload have one. */
  eventId?: string
  name: string
  payload?: { percent?: number; kind?: string; statusCode?: number }
}

interface NativeUpload {
  id: string
  stagedId: string
  mimeType: string
  notificationTitle: string
}

/**
 * Uploads staged files, also while the application is closed. Repeats final events until they are
 * acknowledged.
 */
export interface NativeUploader {
  addListener: (event: 'events', listener: (event: NativeUploadEvent) => void) => unknown
  getPendingEvents: () => Promise<{ events: NativeUploadEvent[] }>
  acknowledgeEvent: (options: { eventId: string }) => Promise<unknown>
  uploadMultipart: (
    upload: NativeUpload & { url: string; fieldName: 'file'; fields: Record<string, string> },
  ) => Promise<unknown>
  startUpload: (
    upload: NativeUpload & { serverUrl: string; method: 'PUT'; headers: Record<string, string> },
  ) => Promise<unknown>
  removeUpload: (options: { id: string }) => Promise<unknown>
}

export interface NativeCamera {
  getPhoto: (options: {
    quality: number
    allowEditing: boolean
    resultType: 'base64'
    source: 'CAMERA' | 'PHOTOS' | 'PROMPT'
    saveToGallery: boolean
    correctOrientation: boolean
    width: number
    height: number
    promptLabelHeader: string
    promptLabelCancel: string
    promptLabelPhoto: string
    promptLabelPicture: string
  }) => Promise<{ base64String?: string; format?: string }>
}

interface MediaPlugins {
  camera: NativeCamera
  media: NativeMedia
  uploader: NativeUploader
}

export const [provideNativeMedia, getNativeMedia] = createNativeDoor<MediaPlugins>()
