export interface TrainerProfile {
  id: string
  firstName: string
  lastName: string
  email: string
  avatarUrl: string | null
  onboardingTourCompleted: boolean
}

export type TrainerProfileUpdate = Pick<TrainerProfile, 'firstName' | 'lastName'>

export interface TrainerEmailStatus {
  isVerified: boolean
}

export interface ChangePasswordRequest {
  currentPassword: string
  newPassword: string
}

interface ReferenceImage {
  /** The image's storage key. */
  key: string
  order: number
}

/** How clients should take their progress photos. */
interface PhotoGuide<Image extends ReferenceImage> {
  instructions: string | null
  referenceImages: Image[]
  videoKey: string | null
}

interface Branding<Guide> {
  logoKey: string | null
  primaryColor: string | null
  welcomeMessage: string | null
  photoGuide: Guide | null
}

/** What clients see of their trainer when they sign up. */
export interface TrainerBranding extends Branding<
  PhotoGuide<ReferenceImage & { url: string }> & { videoUrl: string | null }
> {
  logoUrl: string | null
}

export type TrainerBrandingUpdate = Branding<PhotoGuide<ReferenceImage>>

export interface TelegramStatus {
  isConnected: boolean
}

export interface TelegramConnectResult {
  /** Opens the messenger at the bot. */
  deepLinkUrl: string
}
