import { isRecord, parseRecord } from '@/core/isRecord'
import type { DeletionReceipt } from '@/domain/accountDeletion'

import { readReceiptText, writeReceiptText } from './receiptPlace'
import { generateDeletionSecret } from './secrets'

/** What the device keeps of a deletion, so that it can be followed once the account is closed. */
export interface AccountDeletionReceipt extends Partial<DeletionReceipt> {
  idempotencyKey: string
  /** Never leaves the device before the service has to prove who asks for a lost status code. */
  recoverySecret: string
  /** Whose account the keys were made for. */
  identityId?: string | null
  /** The deletion had been requested before, perhaps on another device. */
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

/** Outlives the sign-out. */
export const accountDeletionReceiptStore = {
  async read(): Promise<AccountDeletionReceipt | null> {
    const stored = parseRecord(await readReceiptText())
    return isReceipt(stored) ? stored : null
  },

  async write(receipt: AccountDeletionReceipt): Promise<void> {
    const isKept = await writeReceiptText(JSON.stringify(receipt))
    if (!isKept) throw new Error('The receipt of a deletion could not be stored')
  },

  /** The keys of a request whose answer was lost serve once more, but only who made it. */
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
