import { deviceValues } from '@/core/webStorage'

import type { Basis } from './foodDraft'

const KEY = 'palvano:food-diary:custom-food-basis'

/** Labels and recipes differ, but people mostly have to do with one of them. */
export const readChosenBasis = (): Basis =>
  deviceValues.read(KEY) === 'perServing' ? 'perServing' : 'per100'

export const keepChosenBasis = (basis: Basis): void => void deviceValues.write(KEY, basis)
