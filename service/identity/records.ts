import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'

import type { Adapter, AdapterPayload } from 'oidc-provider'

const FOREVER = 10 * 365 * 24 * 60 * 60

interface StoredRecord {
  payload: AdapterPayload
  expiresAt: number
}

/**
 * Sessions, grants and tokens, written to disk before each answer: a refresh token that was handed
 * out and then forgotten in a crash would sign people out.
 */
export class IdentityRecords {
  #records = new Map<string, StoredRecord>()

  constructor(private readonly file: string) {
    if (!existsSync(file)) return
    this.#records = new Map(JSON.parse(readFileSync(file, 'utf8')) as [string, StoredRecord][])
  }

  find(model: string, id: string): AdapterPayload | undefined {
    const record = this.#records.get(`${model}:${id}`)
    return record && record.expiresAt > Date.now() ? record.payload : undefined
  }

  endGrant(grantId: string): void {
    for (const [key, { payload }] of this.#records) {
      if (key === `Grant:${grantId}` || payload.grantId === grantId) this.#records.delete(key)
    }
    this.#save()
  }

  clear(): void {
    this.#records.clear()
    this.#save()
  }

  /** What the library keeps of one kind. */
  adapter(model: string): Adapter {
    const key = (id: string) => `${model}:${id}`
    const findBy = (matches: (payload: AdapterPayload) => boolean) => {
      const found = [...this.#records].find(
        ([key, { payload }]) => key.startsWith(`${model}:`) && matches(payload),
      )
      return found && this.find(model, found[0].slice(model.length + 1))
    }
    return {
      upsert: async (id, payload, expiresIn = FOREVER) => {
        this.#records.set(key(id), { payload, expiresAt: Date.now() + expiresIn * 1000 })
        this.#save()
      },
      find: async (id) => this.find(model, id),
      findByUid: async (uid) => findBy((payload) => payload.uid === uid),
      findByUserCode: async (userCode) => findBy((payload) => payload.userCode === userCode),
      consume: async (id) => {
        const record = this.#records.get(key(id))
        if (!record) return
        record.payload = { ...record.payload, consumed: Math.floor(Date.now() / 1000) }
        this.#save()
      },
      destroy: async (id) => {
        this.#records.delete(key(id))
        this.#save()
      },
      revokeByGrantId: async (grantId) => {
        for (const [key, { payload }] of this.#records) {
          if (key.startsWith(`${model}:`) && payload.grantId === grantId) this.#records.delete(key)
        }
        this.#save()
      },
    }
  }

  #save(): void {
    const now = Date.now()
    for (const [key, { expiresAt }] of this.#records) {
      if (expiresAt <= now) this.#records.delete(key)
    }
    writeFileSync(`${this.file}.new`, JSON.stringify([...this.#records]))
    renameSync(`${this.file}.new`, this.file)
  }
}
