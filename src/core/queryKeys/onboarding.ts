import { group, id, key, nothing } from './build'

/** By itself, since start-up needs this key and no other. */
export const onboarding = group(['onboarding'], { progress: nothing })

/** What people see who open a public link. Its id stands for the code, which is a secret. */
export const publicLinks = {
  onboarding: key(['public-onboarding-form'], id),
  invitation: key(['public-invitation'], id),
}
