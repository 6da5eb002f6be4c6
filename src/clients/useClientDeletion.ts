/*
 * Asks, deletes and reports the success, while `follow` records the deletion as running. Demo
 * clients go through a mutation of their own.
 */
import type { Client } from '@/domain/client'
import { useDeleteDemoClient } from '@/settings/demoSeed'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { useDeleteClient } from './queries'
import type { ClientWork } from './useClientWork'

/**
 * Returns the function that asks for a confirmation and deletes. It resolves to true if the client was
 * deleted.
 */
export function useClientDeletion({ follow }: ClientWork) {
  const { confirm } = useConfirmDialog()
  const { mutateAsync: deleteClient } = useDeleteClient()
  const { mutateAsync: deleteDemoClient } = useDeleteDemoClient()

  return async ({
    id,
    fullName,
    isDemo,
  }: Pick<Client, 'id' | 'fullName' | 'isDemo'>): Promise<boolean> => {
    const isConfirmed = await confirm({
      title: 'Удалить клиента',
      description: `Вы уверены, что хотите удалить клиента «${fullName}»? Это действие необратимо.`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    // Nothing has been sent or marked as running yet, so a refusal needs no cleanup.
    if (!isConfirmed) return false
    // `follow` turns a rejection into false, so callers need no `catch` and the success toast
    // appears only after a real deletion.
    const isGone = await follow(id, 'delete', isDemo ? deleteDemoClient(id) : deleteClient(id))
    if (isGone) toast.success('Клиент удалён')
    return isGone
  }
}
