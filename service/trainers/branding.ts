/*
 * Turns stored branding, which holds file keys, into answers with URLs. The trainer's own view
 * keeps keys beside URLs; the public view is built from it and passes on only the URLs, so the
 * image order is decided in one place.
 */
import type { PublicBranding, PublicPhotoGuide } from '@/domain/onboarding'
import type { TrainerBranding, TrainerBrandingUpdate } from '@/domain/trainer'

import type { ApiContext } from '../api/http'
import { fileUrl } from '../api/request'
import { fullName, trainers } from '../people'
import { brandings } from './settings'

/**
 * Stands in for the row of a trainer who has saved no branding yet.
 */
const none: TrainerBrandingUpdate = {
  logoKey: null,
  primaryColor: null,
  welcomeMessage: null,
  photoGuide: null,
}

/**
 * Images are sorted into a copy by toSorted, so the stored array keeps its order. A null photo
 * guide stays null.
 */
export function brandingOf(context: ApiContext, trainerId: string): TrainerBranding {
  const { logoKey, primaryColor, welcomeMessage, photoGuide } = brandings.get(trainerId) ?? none
  return {
    logoKey,
    logoUrl: fileUrl(context, logoKey),
    primaryColor,
    welcomeMessage,
    photoGuide: photoGuide && {
      ...photoGuide,
      referenceImages: photoGuide.referenceImages
        .toSorted((a, b) => a.order - b.order)
        .map((image) => ({ ...image, url: fileUrl(context, image.key) })),
      videoUrl: fileUrl(context, photoGuide.videoKey),
    },
  }
}

/** A trainer's branding on public forms. */
export function publicBrandingOf(
  context: ApiContext,
  trainerId: string,
): PublicBranding & { photoGuide: PublicPhotoGuide | null } {
  // An unknown trainer gives an empty name, not an error.
  const trainer = trainers.get(trainerId)
  const { logoUrl, primaryColor, welcomeMessage, photoGuide } = brandingOf(context, trainerId)
  return {
    trainerName: trainer ? fullName(trainer) : '',
    logoUrl,
    primaryColor,
    welcomeMessage,
    photoGuide: photoGuide && {
      instructions: photoGuide.instructions,
      referenceImageUrls: photoGuide.referenceImages.map(({ url }) => url),
      videoUrl: photoGuide.videoUrl,
    },
  }
}
