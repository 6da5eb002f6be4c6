/*
 * Checks the neighbours at both ends of a list, for a client outside it, and after the identity
 * has ended, which empties the list through the callback that the store registers when it is first
 * used.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'

import { endIdentity } from '@/core/identityChange'

import { useClientNavigation } from './clientNavigation'

test('a client has the neighbours of the page they were opened from', () => {
  setActivePinia(createPinia())
  const { setClientIds, getAdjacentIds } = useClientNavigation()
  setClientIds(['anna', 'boris', 'vera'])
  expect(getAdjacentIds('anna')).toEqual({ prev: null, next: 'boris', index: 0, total: 3 })
  expect(getAdjacentIds('vera')).toEqual({ prev: 'boris', next: null, index: 2, total: 3 })
  const nobody = { prev: null, next: null, index: -1, total: 0 }
  expect(getAdjacentIds('gleb')).toEqual(nobody)
  endIdentity()
  expect(getAdjacentIds('anna')).toEqual(nobody)
})
