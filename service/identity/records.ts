/*
 * Keeps the library's records as JSON rows in one sessions table, told apart by model and id. The
 * library reaches them through one adapter per model, and other code through the methods of the
 * class. Expiry is enforced on reading, so a stale row is not returned even before it is deleted.
 */
import type { Database } from 'libsql'
import type { Adapter, AdapterPayload } from 'oidc-provider'

/**
 * Ten years in seconds, for records that the library stores without an expiry.
 */
const FOREVER = 10 * 365 * 24 * 60 * 60

/**
 * Sessions, grants and tokens, written to the database before each answer: a refresh token that was
 * handed out and then forgotten in a crash would sign people out.
 */
export class IdentityRecords {
  readonly #put
  readonly #find
  readonly #forgetOld

  constructor(private readonly database: Database) {
    this.#put = database.prepare(
      'INSERT OR REPLACE INTO sessions (model, id, grantId, payload, expiresAt) VALUES (?, ?, ?, ?, ?)',
    )
    this.#find = this.#query('id = ?')
    this.#forgetOld = database.prepare('DELETE FROM sessions WHERE expiresAt <= ?')
  }

  find(model: string, id: string): AdapterPayload | undefined {
    return this.#find(model, id)
  }

  /**
   * Expects expiresAt in milliseconds, unlike the adapter's expiresIn. The grant id is copied into
   * its own column so that rows can be deleted by it.
   */
  keep(model: string, id: string, payload: AdapterPayload, expiresAt: number): void {
    this.#put.run(model, id, payload.grantId ?? null, JSON.stringify(payload), expiresAt)
  }

  endGrant(grantId: string): void {
    // The grant's own row is found by its id, the tokens and codes issued under it by their
    // grantId; ?1 binds the same value to both.
    this.database
      .prepare(`DELETE FROM sessions WHERE grantId = ?1 OR (model = 'Grant' AND id = ?1)`)
      .run(grantId)
  }

  clear(): void {
    this.database.exec('DELETE FROM sessions')
  }

  /** The library's storage for one kind of record. */
  adapter(model: string): Adapter {
    const findByUid = this.#query(`payload ->> 'uid' = ?`)
    const findByUserCode = this.#query(`payload ->> 'userCode' = ?`)
    // Changes one field inside the stored JSON, leaving the rest and the expiry alone.
    const consume = this.database.prepare(
      `UPDATE sessions SET payload = json_set(payload, '$.consumed', ?) WHERE model = ? AND id = ?`,
    )
    const destroy = this.database.prepare('DELETE FROM sessions WHERE model = ? AND id = ?')
    const revoke = this.database.prepare('DELETE FROM sessions WHERE model = ? AND grantId = ?')
    return {
      upsert: async (id, payload, expiresIn = FOREVER) => {
        const now = Date.now()
        // Old rows of all models are cleared on each write, so no timer is needed.
        this.#forgetOld.run(now)
        // An expiresIn of 60 gives a time 60000 milliseconds from now.
        this.keep(model, id, payload, now + expiresIn * 1000)
      },
      find: async (id) => this.find(model, id),
      findByUid: async (uid) => findByUid(model, uid),
      findByUserCode: async (userCode) => findByUserCode(model, userCode),
      // The library expects this time in seconds.
      consume: async (id) => void consume.run(Math.floor(Date.now() / 1000), model, id),
      destroy: async (id) => void destroy.run(model, id),
      // Narrower than endGrant: only rows of this adapter's model go.
      revokeByGrantId: async (grantId) => void revoke.run(model, grantId),
    }
  }

  /**
   * The condition becomes part of the SQL text, so it must be a fixed string from this class;
   * values are bound. In raw mode rows come as arrays, hence row[0].
   */
  #query(condition: string) {
    const query = this.database
      .prepare(`SELECT payload FROM sessions WHERE model = ? AND ${condition} AND expiresAt > ?`)
      .raw()
    return (model: string, value: string): AdapterPayload | undefined => {
      const [row] = query.all(model, value, Date.now()) as [string][]
      return row && (JSON.parse(row[0]) as AdapterPayload)
    }
  }
}
