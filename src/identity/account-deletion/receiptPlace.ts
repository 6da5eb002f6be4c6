import { getSecureStorage } from '@/core/nativeSecureStorage'
import { isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

export const RECEIPT_KEY = 'palvano:account-deletion'
const SHELL_KEY = 'account_deletion_receipt'

async function readFromShell(): Promise<string | null> {
  const storage = getSecureStorage()
  const { value: keys } = await storage.keys()
  return keys.includes(SHELL_KEY) ? (await storage.get({ key: SHELL_KEY })).value : null
}

/** False when the storage is full or blocked. */
export async function writeReceiptText(value: string): Promise<boolean> {
  if (!isNative()) return deviceValues.write(RECEIPT_KEY, value)
  return (await getSecureStorage().set({ key: SHELL_KEY, value })).value
}

/**
 * Earlier Android and iOS applications kept the receipt in the web view. Moves it to the secure storage,
 * unless that already has one, which is newer.
 */
export async function moveReceiptToShell(): Promise<void> {
  const left = deviceValues.read(RECEIPT_KEY)
  if (left === null) return
  if ((await readFromShell()) === null && !(await writeReceiptText(left))) return
  deviceValues.remove(RECEIPT_KEY)
}

export async function readReceiptText(): Promise<string | null> {
  if (!isNative()) return deviceValues.read(RECEIPT_KEY)
  await moveReceiptToShell()
  return readFromShell()
}
