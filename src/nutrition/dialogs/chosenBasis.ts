import { deviceValues } from '@/core/webStorage'

import type { Basis } from './foodDraft'

const KEY = 'palvano:food-diary:custom-food-basis'

/** People mostly use the same basis, so the last choice is proposed. */
export const readChosenBasis = (): Basis =>
  deviceValues.read(KEY) === 'perServing' ? 'perServing' : 'per100'

export const keepChosenBasis = (basis: Basis): void => void deviceValues.write(KEY, basis)
