import { toast } from '@/ui/toast'

/** Waits for a write, then shows `success`. False if the write failed; it shows its own error toast. */
export async function announce(write: Promise<unknown>, success?: string): Promise<boolean> {
  try {
    await write
  } catch {
    return false
  }
  if (success) toast.success(success)
  return true
}
