import { toast } from '@/ui/toast'

/** Tells whether a write has succeeded; one that fails shows its own toast. */
export async function announce(write: Promise<unknown>, success?: string): Promise<boolean> {
  try {
    await write
  } catch {
    return false
  }
  if (success) toast.success(success)
  return true
}
