import {
  MutationCache,
  type Mutation,
  type MutationCacheConfig,
  type MutationCacheNotifyEvent,
  type MutationFunctionContext,
  type MutationOptions,
  type MutationState,
} from '@tanstack/vue-query'

import { RequestIdentityChangedError } from './identityChange'

type Client = MutationFunctionContext['client']
type OwnerKey = string | null | undefined

/**
 * A mutation belongs to the identity that started it. Once that identity is gone, the mutation ends
 * with `RequestIdentityChangedError`, none of its callbacks runs and its screens forget it.
 */
export class IdentityBoundMutationCache extends MutationCache {
  readonly #getOwnerKey: () => OwnerKey
  readonly #owners = new WeakMap<object, OwnerKey>()
  readonly #clients = new WeakMap<object, Client>()
  readonly #observers = new Map<object, Set<{ reset: () => void }>>()

  constructor(getOwnerKey: () => OwnerKey, callbacks: MutationCacheConfig = {}) {
    super()
    this.#getOwnerKey = getOwnerKey
    this.config = this.#bindCacheCallbacks(callbacks)
  }

  override notify(event: MutationCacheNotifyEvent): void {
    if (event.type === 'observerAdded') {
      const observers = this.#observers.get(event.mutation) ?? new Set()
      this.#observers.set(event.mutation, observers.add(event.observer))
    } else if (event.type === 'observerRemoved') {
      const observers = this.#observers.get(event.mutation)
      observers?.delete(event.observer)
      if (observers?.size === 0) this.#observers.delete(event.mutation)
    } else if (event.type === 'removed') {
      this.#observers.delete(event.mutation)
    }
    super.notify(event)
  }

  override clear(): void {
    for (const mutation of this.#observers.keys()) this.#resetObservers(mutation)
    this.#observers.clear()
    super.clear()
  }

  override build<Data, Failure, Variables, Prepared>(
    client: Client,
    options: MutationOptions<Data, Failure, Variables, Prepared>,
    state?: MutationState<Data, Failure, Variables, Prepared>,
  ): Mutation<Data, Failure, Variables, Prepared> {
    const mutation = super.build(client, options, state)
    // A screen whose options change hands the new ones to its running mutation.
    const setOptions = mutation.setOptions.bind(mutation)
    mutation.setOptions = (next) => setOptions(this.#bindOptions(mutation, next))
    mutation.setOptions(mutation.options)
    this.#owners.set(mutation, this.#getOwnerKey() ?? null)
    this.#clients.set(mutation, client)
    return mutation
  }

  #isCurrent(mutation: object): boolean {
    return (this.#getOwnerKey() ?? null) === this.#owners.get(mutation)
  }

  #resetObservers(mutation: object): void {
    for (const observer of this.#observers.get(mutation) ?? []) observer.reset()
  }

  #check(mutation: object): void {
    if (this.#isCurrent(mutation)) return
    this.#resetObservers(mutation)
    throw new RequestIdentityChangedError()
  }

  /** A callback that outlived its identity may have written that identity's data into the cache. */
  #purge(mutation: object): void {
    if (this.#isCurrent(mutation)) return
    const client = this.#clients.get(mutation)
    client?.removeQueries({ predicate: (query) => query.getObserversCount() === 0 })
    void client?.resetQueries() // those on screen load again, for the identity of now
    this.#resetObservers(mutation)
  }

  async #run<Result>(mutation: object, step: () => Result | Promise<Result>): Promise<Result> {
    this.#check(mutation)
    try {
      return await step()
    } finally {
      this.#check(mutation)
    }
  }

  async #purgeAfter<Result>(mutation: object, callback: () => Result): Promise<Awaited<Result>> {
    try {
      return await callback()
    } finally {
      this.#purge(mutation)
    }
  }

  #runCallback<Result>(mutation: object, callback: () => Result): Promise<Awaited<Result>> {
    return this.#run(mutation, () => this.#purgeAfter(mutation, callback))
  }

  /** The mutation's own failure stands, so a changed identity only keeps the callback from running. */
  async #runAfterFailure(mutation: object, callback: () => unknown): Promise<void> {
    if (this.#isCurrent(mutation)) await this.#purgeAfter(mutation, callback)
    else this.#resetObservers(mutation)
  }

  #bindOptions<Data, Failure, Variables, Prepared>(
    mutation: object,
    options: MutationOptions<Data, Failure, Variables, Prepared>,
  ): MutationOptions<Data, Failure, Variables, Prepared> {
    const { mutationFn, onMutate, onSuccess, onError, onSettled } = options
    return {
      ...options,
      mutationFn: mutationFn && ((...step) => this.#run(mutation, () => mutationFn(...step))),
      onMutate: onMutate && ((...step) => this.#runCallback(mutation, () => onMutate(...step))),
      onSuccess: onSuccess && ((...step) => this.#runCallback(mutation, () => onSuccess(...step))),
      onError: onError && ((...step) => this.#runAfterFailure(mutation, () => onError(...step))),
      onSettled:
        onSettled &&
        ((...step) => {
          const [, error] = step
          const run = () => onSettled(...step)
          return error ? this.#runAfterFailure(mutation, run) : this.#runCallback(mutation, run)
        }),
    }
  }

  #bindCacheCallbacks(callbacks: MutationCacheConfig): MutationCacheConfig {
    const { onMutate, onSuccess, onError, onSettled } = callbacks
    return {
      onMutate: (variables, mutation, context) =>
        this.#runCallback(mutation, () => onMutate?.(variables, mutation, context)),
      onSuccess: (data, variables, prepared, mutation, context) =>
        this.#runCallback(mutation, () =>
          onSuccess?.(data, variables, prepared, mutation, context),
        ),
      onError: (error, variables, prepared, mutation, context) =>
        this.#runAfterFailure(mutation, () =>
          onError?.(error, variables, prepared, mutation, context),
        ),
      onSettled: (data, error, variables, prepared, mutation, context) => {
        const run = () => onSettled?.(data, error, variables, prepared, mutation, context)
        return error ? this.#runAfterFailure(mutation, run) : this.#runCallback(mutation, run)
      },
    }
  }
}
