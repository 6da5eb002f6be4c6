import { toast } from '@/ui/toast'

/** Whether a write has succeeded; a failure has shown its own toast. */
export async function announce(write: Promise<unknown>, success?: string): Promise<boolean> {
  try {
    await write
  } catch {
    return false
  }
  if (success) toast.success(success)
  return true
}
