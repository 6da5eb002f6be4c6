import { group, nothing } from './build'

/** By itself, since start-up needs this key and no other. */
export const onboarding = group(['onboarding'], { progress: nothing })
