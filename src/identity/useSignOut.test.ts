import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'

import { useConfirmDialog } from '@/ui/confirm'

import { useAuthStore } from './authStore'
import { useSignOut } from './useSignOut'

test('whoever has typed something is asked before it goes with the session', async () => {
  setActivePinia(createPinia())
  const logout = vi.spyOn(useAuthStore(), 'logout').mockResolvedValue()
  const { isOpen, handleCancel, handleConfirm } = useConfirmDialog()
  const signOut = useSignOut()
  const hold = (event: Event): void => event.preventDefault()
  window.addEventListener('beforeunload', hold)

  const first = signOut()
  handleCancel()
  await first
  expect(logout).not.toHaveBeenCalled()
  const second = signOut()
  handleConfirm()
  await second
  expect(logout).toHaveBeenCalledTimes(1)

  window.removeEventListener('beforeunload', hold)
  await signOut()
  expect(isOpen.value).toBe(false)
  expect(logout).toHaveBeenCalledTimes(2)
})
