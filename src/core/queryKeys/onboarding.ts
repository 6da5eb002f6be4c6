import { group, id, key, nothing } from './build'

/** Exported separately: start-up imports this key only. */
export const onboarding = group(['onboarding'], { progress: nothing })

/** Forms of public links. Keys are stored and logged, so they contain an id instead of the secret code. */
export const publicLinks = {
  onboarding: key(['public-onboarding-form'], id),
  invitation: key(['public-invitation'], id),
}
