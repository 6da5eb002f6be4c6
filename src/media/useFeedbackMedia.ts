/*
 * Shows the videos, recordings and pictures of a feedback as one list, backed by a flat map of
 * draft parts. `stored` is computed from that map, and `useDraftMedia` reports finished uploads
 * and removals through `set`, so the map must be reactive for the list to follow. The voice
 * recorder runs beside the list: its recording isn't among the files until it is uploaded like
 * them.
 */
import { computed, shallowReactive } from 'vue'

import type { DraftPart } from '@/core/drafts'
import { MediaUploadCategory, type MediaKind } from '@/core/uploads'

import { useDraftMedia } from './useDraftMedia'
import { useVoiceRecorder } from './useVoiceRecorder'

const CATEGORIES = {
  video: MediaUploadCategory.FeedbackVideo,
  audio: MediaUploadCategory.FeedbackAudio,
  image: MediaUploadCategory.FeedbackPhoto,
}
const KINDS: readonly MediaKind[] = ['video', 'audio', 'image']

/** The draft's parts: names of the uploaded files by kind and storage key. */
interface FeedbackDraftParts {
  parts: ReadonlyMap<string, DraftPart>
  set: (name: string, part: DraftPart | undefined) => void
  place?: string
}

function keepHere(): FeedbackDraftParts {
  // Used when the caller passes no draft: the parts then last only as long as this object.
  const parts = shallowReactive(new Map<string, DraftPart>())
  return {
    parts,
    set: (name, part) => void (part === undefined ? parts.delete(name) : parts.set(name, part)),
  }
}

/** The files of a feedback to a client. */
export function useFeedbackMedia(
  clientId: () => string | undefined,
  maxFiles: number,
  { parts, set, place }: FeedbackDraftParts = keepHere(),
) {
  // Sorts by kind, whatever the order of the map: the part `image:files/1` becomes the key
  // `files/1` with kind `image`, listed after videos and audio.
  const stored = computed(() => {
    const listKind = (kind: MediaKind) =>
      [...parts]
        .filter(([name]) => name.startsWith(`${kind}:`))
        .map(([name, part]) => [name.slice(kind.length + 1), { kind, name: String(part) }] as const)
    return new Map(KINDS.flatMap(listKind))
  })
  const media = useDraftMedia({
    category: CATEGORIES,
    maxFiles,
    targetClientId: clientId,
    stored,
    // A removal arrives without a name, and an undefined part deletes the entry.
    keep: (key, kind, name) => set(`${kind}:${key}`, name),
    draftPlace: place,
  })
  const voice = useVoiceRecorder()

  return {
    ...media,
    voice,
    /** A voice recording that is running or not added to the files yet. */
    hasLooseVoice: computed(() => voice.state.value !== 'idle'),
    keys: computed(() => [...stored.value.keys()]),
    clear(): void {
      media.clear()
      voice.discard()
    },
  }
}

export type FeedbackMedia = ReturnType<typeof useFeedbackMedia>
