/*
 * Runs the sign-out against the real input guards and the real state of the confirm dialog; only
 * the store's `logout` is replaced. Each guard is registered in an effect scope that plays the
 * part of a mounted form, so stopping the scope withdraws the guard.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'

import { guardAtSignOut, guardInput } from '@/core/inputAtRisk'
import { useConfirmDialog } from '@/ui/confirm'

import { useAuthStore } from './authStore'
import { useSignOut } from './useSignOut'

test('whoever has typed something is asked before it goes with the session', async () => {
  setActivePinia(createPinia())
  const logout = vi.spyOn(useAuthStore(), 'logout').mockResolvedValue()
  const { isOpen, handleCancel, handleConfirm } = useConfirmDialog()
  const signOut = useSignOut()
  const form = effectScope()
  form.run(() => guardInput(() => true))

  const first = signOut()
  // The dialog opens only after the guards have been asked, which is asynchronous, so an answer
  // given at once would come too early.
  await vi.waitUntil(() => isOpen.value)
  handleCancel()
  await first
  expect(logout).not.toHaveBeenCalled()
  const second = signOut()
  await vi.waitUntil(() => isOpen.value)
  handleConfirm()
  await second
  expect(logout).toHaveBeenCalledTimes(1)

  form.stop()
  // With the guard gone nothing is at risk: the dialog stays closed and `logout` gets its second
  // call.
  await signOut()
  expect(isOpen.value).toBe(false)
  expect(logout).toHaveBeenCalledTimes(2)
})

test.each([
  ['is stored first, once', true],
  ['is asked about when it could not be stored', false],
])('what can be stored %s', async (_, canBeStored) => {
  setActivePinia(createPinia())
  const logout = vi.spyOn(useAuthStore(), 'logout').mockResolvedValue()
  const { isOpen, handleCancel } = useConfirmDialog()
  const signOut = useSignOut()
  let isStored = false
  const store = vi.fn(async () => {
    await Promise.resolve()
    if (!canBeStored) throw new Error('No connection')
    isStored = true
  })
  const editor = effectScope()
  editor.run(() => guardAtSignOut({ store, isAtRisk: () => !isStored }))

  // The second press comes while the first is still storing and returns at once, which is why
  // `store` runs only once.
  const leaving = Promise.all([signOut(), signOut()])
  if (!canBeStored) {
    await vi.waitUntil(() => isOpen.value)
    handleCancel()
  }
  await leaving
  expect(store).toHaveBeenCalledTimes(1)
  expect(logout).toHaveBeenCalledTimes(canBeStored ? 1 : 0)
  editor.stop()
})
