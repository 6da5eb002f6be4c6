/*
 * Turns the flat, named parts of a stored draft into typed values and into the submission that is
 * sent. Reading goes through computed values over the draft's parts, and writing goes through
 * draft.set, so both sides must use the same names, such as "girth:3". Emptied values are written
 * as undefined.
 */
import { computed, type ComputedRef } from 'vue'

import type { CheckinSubmission } from '@/domain/checkin'
import { usePersonalDraft } from '@/identity/personalDraft'

/**
 * hasContent relies on null for a kind without entries: an empty list would count as content.
 */
const orNull = <Item>(items: Item[]): Item[] | null => (items.length > 0 ? items : null)

/** The stored draft of a client's check-in. */
export function useCheckinDraft(checkinId: string, onRemovedElsewhere: () => void) {
  const draft = usePersonalDraft('palvano:checkin-draft:v1:', checkinId, (name) => {
    if (!draft.parts.has(name)) onRemovedElsewhere()
  })

  // A part of another type counts as missing, so callers get a number or null.
  const numberOf = (name: string): number | null => {
    const part = draft.parts.get(name)
    return typeof part === 'number' ? part : null
  }
  /** The draft's parts of one kind: for "photo:", the part "photo:2" gets the key "2". */
  const group = <Part>(kind: string, isPart: (part: unknown) => part is Part) =>
    computed(
      () =>
        new Map(
          [...draft.parts].flatMap(([name, part]) =>
            name.startsWith(kind) && isPart(part) ? [[name.slice(kind.length), part]] : [],
          ),
        ),
    ) as ComputedRef<ReadonlyMap<string, Part>>
  const isNumber = (part: unknown): part is number => typeof part === 'number'
  const isText = (part: unknown): part is string => typeof part === 'string'

  // The keys of these maps are text. The submission turns those of girths and photos back into
  // numbers; field ids and storage keys stay as they are.
  const girths = group('girth:', isNumber)
  const answers = group('answer:', isText)
  const photos = group('photo:', isText)
  const videos = group('video:', isText)

  // Leaves out what says nothing: a weight of 0 becomes null, and girths of 0 and blank answers
  // are dropped. An answer such as " yes " is sent with its spaces, since trimming only decides
  // whether it counts.
  const submission = computed<CheckinSubmission>(() => ({
    weight: numberOf('weight') || null,
    measurements: orNull(
      [...girths.value]
        .filter(([, value]) => value > 0)
        .map(([pointId, value]) => ({ measurementPointId: Number(pointId), value })),
    ),
    photos: orNull([...photos.value].map(([poseId, url]) => ({ url, poseId: Number(poseId) }))),
    answers: orNull(
      [...answers.value]
        .filter(([, text]) => text.trim() !== '')
        .map(([questionId, answerText]) => ({ questionId, answerText })),
    ),
    videos: orNull([...videos.value.keys()].map((url) => ({ url }))),
  }))

  return {
    place: draft.place,
    /** The step last opened. */
    getStep: (): number => numberOf('step') ?? 0,
    // Step 0 is written as undefined, and getStep reads a missing part as 0, so the first step
    // needs no part.
    keepStep: (step: number): void => draft.set('step', step || undefined),

    weight: computed({
      get: () => numberOf('weight'),
      set: (weight) => draft.set('weight', weight ?? undefined),
    }),
    /** Values in centimetres by measurement point. */
    girths,
    enterGirth: (pointId: number, value: number | null): void =>
      draft.set(`girth:${pointId}`, value ?? undefined),
    /** Answers by the id of the template's field. */
    answers,
    // Spaces alone are kept in the draft while typing, although the submission skips them.
    answer: (fieldId: string, text: string): void =>
      draft.set(`answer:${fieldId}`, text || undefined),
    /** Storage keys of uploaded photos by pose. */
    photos,
    keepPhoto: (poseId: number, storageKey: string | undefined): void =>
      draft.set(`photo:${poseId}`, storageKey),
    /** Names of uploaded videos by storage key. */
    videos,
    keepVideo: (storageKey: string, name: string | undefined): void =>
      draft.set(`video:${storageKey}`, name),

    submission,
    hasContent: computed(() => Object.values(submission.value).some((value) => value !== null)),
    isKept: draft.isKept,
    clear: draft.clear,
  }
}

export type CheckinDraft = ReturnType<typeof useCheckinDraft>
