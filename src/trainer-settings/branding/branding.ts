/*
 * Translates between the branding that the server sends and the flat values that a form edits.
 * `toValues` turns missing texts into empty strings, and `toUpdate` turns empty ones back into
 * null. The values hold only storage keys, so the addresses needed to show the files come from
 * `listAddresses`.
 */
import type { TrainerBranding, TrainerBrandingUpdate } from '@/domain/trainer'
import { readColour } from '@/onboarding/trainerColour'

/** The form's values. Files are compared by storage keys, since their signed addresses change. */
export interface BrandingValues {
  logoKey: string | null
  /**
   * Kept as typed; `toUpdate` sends null if `readColour` finds no colour in it.
   */
  colour: string
  welcomeMessage: string
  instructions: string
  /** Storage keys of the reference pictures, in display order. */
  imageKeys: string[]
  videoKey: string | null
}

/**
 * Neither `toValues` nor `toUpdate` applies these limits, so whoever edits the values has to keep
 * them.
 */
export const LONGEST_WELCOME = 500
export const LONGEST_INSTRUCTIONS = 2000
export const MOST_IMAGES = 6

export const toValues = (branding: TrainerBranding): BrandingValues => ({
  logoKey: branding.logoKey,
  colour: branding.primaryColor ?? '',
  welcomeMessage: branding.welcomeMessage ?? '',
  instructions: branding.photoGuide?.instructions ?? '',
  imageKeys: branding.photoGuide?.referenceImages.map(({ key }) => key) ?? [],
  videoKey: branding.photoGuide?.videoKey ?? null,
})

/**
 * One part is enough: with a video alone, the guide is sent with null instructions and an empty
 * list of pictures.
 */
export const hasGuide = ({ instructions, imageKeys, videoKey }: BrandingValues): boolean =>
  Boolean(instructions || imageKeys.length > 0 || videoKey)

/**
 * The order of the pictures is their place in `imageKeys`. If the first of three is removed, the
 * other two are sent as 0 and 1.
 */
export const toUpdate = (values: BrandingValues): TrainerBrandingUpdate => ({
  logoKey: values.logoKey,
  primaryColor: readColour(values.colour) ?? null,
  welcomeMessage: values.welcomeMessage || null,
  photoGuide: hasGuide(values)
    ? {
        instructions: values.instructions || null,
        referenceImages: values.imageKeys.map((key, order) => ({ key, order })),
        videoKey: values.videoKey,
      }
    : null,
})

/** The addresses of the files by storage key. */
export const listAddresses = ({ logoKey, logoUrl, photoGuide }: TrainerBranding) =>
  new Map([
    [logoKey, logoUrl],
    [photoGuide?.videoKey, photoGuide?.videoUrl],
    ...(photoGuide?.referenceImages ?? []).map(({ key, url }) => [key, url] as const),
  ])
