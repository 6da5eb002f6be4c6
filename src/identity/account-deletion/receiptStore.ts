import { isRecord, parseRecord } from '@/core/isRecord'
import type { DeletionReceipt } from '@/domain/accountDeletion'

import { readReceiptText, writeReceiptText } from './receiptPlace'
import { generateDeletionSecret } from './secrets'

/** Kept on the device to show the deletion's status after the account is closed. */
export interface AccountDeletionReceipt extends Partial<DeletionReceipt> {
  idempotencyKey: string
  /** Sent only to get a lost status token again. Before that, the service knows just its hash. */
  recoverySecret: string
  /** The account to which the keys belong. */
  identityId?: string | null
  /** The deletion was already requested, for example on another device. */
  existingRequest?: boolean
}

export type ReceiptFields = Partial<Omit<AccountDeletionReceipt, 'idempotencyKey'>>

const isReceipt = (value: unknown): value is AccountDeletionReceipt =>
  isRecord(value) &&
  typeof value.idempotencyKey === 'string' &&
  typeof value.recoverySecret === 'string' &&
  /^[\w-]{43}$/.test(value.recoverySecret)

const createReceipt = (): AccountDeletionReceipt => ({
  idempotencyKey: generateDeletionSecret(),
  recoverySecret: generateDeletionSecret(),
})

/** The receipt isn't removed by a sign-out. */
export const accountDeletionReceiptStore = {
  async read(): Promise<AccountDeletionReceipt | null> {
    const stored = parseRecord(await readReceiptText())
    return isReceipt(stored) ? stored : null
  },

  async write(receipt: AccountDeletionReceipt): Promise<void> {
    const isKept = await writeReceiptText(JSON.stringify(receipt))
    if (!isKept) throw new Error('The receipt of a deletion could not be stored')
  },

  /**
   * After a lost answer, the same person's next request reuses the keys, so that the service recognises it.
   */
  async prepare(identityId: string | null): Promise<AccountDeletionReceipt> {
    const stored = await this.read()
    if (stored && !stored.statusToken && stored.identityId === identityId) return stored
    const receipt = { ...createReceipt(), identityId }
    await this.write(receipt)
    return receipt
  },

  async saveReceipt(fields: ReceiptFields): Promise<void> {
    await this.write({ ...((await this.read()) ?? createReceipt()), ...fields })
  },
}
