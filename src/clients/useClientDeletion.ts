import type { Client } from '@/domain/client'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { useDeleteClient } from './queries'

/** Returns the function that deletes a client who is confirmed, and tells whether they are gone. */
export function useClientDeletion() {
  const { confirm } = useConfirmDialog()
  const { mutateAsync } = useDeleteClient()

  return async ({ id, fullName }: Pick<Client, 'id' | 'fullName'>): Promise<boolean> => {
    const isConfirmed = await confirm({
      title: 'Удалить клиента',
      description: `Вы уверены, что хотите удалить клиента «${fullName}»? Это действие необратимо.`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (!isConfirmed) return false
    try {
      await mutateAsync(id)
    } catch {
      return false // the mutation has shown its toast
    }
    toast.success('Клиент удалён')
    return true
  }
}
