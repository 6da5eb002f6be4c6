import { toast } from '@/ui/toast'

/** Waits for a write and shows `success`; false on failure, whose toast the write shows itself. */
export async function announce(write: Promise<unknown>, success?: string): Promise<boolean> {
  try {
    await write
  } catch {
    return false
  }
  if (success) toast.success(success)
  return true
}
