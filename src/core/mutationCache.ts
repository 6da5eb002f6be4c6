import {
  MutationCache,
  type Mutation,
  type MutationCacheConfig,
  type MutationCacheNotifyEvent,
  type MutationFunctionContext,
  type MutationOptions,
  type MutationState,
} from '@tanstack/vue-query'

import { getIdentitySignal } from './identityChange'

type Client = MutationFunctionContext['client']

/** Runs a mutation's functions only while the person who started it is signed in. */
class Owner {
  readonly #identity = getIdentitySignal()

  constructor(private readonly client: Client) {}

  async run<Result>(step: () => Result): Promise<Awaited<Result>> {
    this.#identity.throwIfAborted()
    try {
      return await step()
    } finally {
      this.#identity.throwIfAborted()
    }
  }

  /**
   * If the person signs out meanwhile, empties the cache again: the callback may have written their data
   * into it.
   */
  runCallback<Result>(callback: () => Result): Promise<Awaited<Result>> {
    return this.run(async () => {
      try {
        return await callback()
      } finally {
        if (this.#identity.aborted) this.#purge()
      }
    })
  }

  /** Doesn't throw after a sign-out, so that the mutation's own error is kept. */
  async runAfterFailure(callback: () => unknown): Promise<void> {
    if (this.#identity.aborted) return
    await callback()
    if (this.#identity.aborted) this.#purge()
  }

  #purge(): void {
    this.client.removeQueries({ predicate: (query) => query.getObserversCount() === 0 })
    void this.client.resetQueries() // visible queries load again for the new person
  }
}

/** After a sign-out, running mutations call no callbacks, and their components show no state of them. */
export class IdentityBoundMutationCache extends MutationCache {
  readonly #owners = new WeakMap<object, Owner>()
  readonly #observers = new Map<object, Set<{ reset: () => void }>>()

  constructor(callbacks: MutationCacheConfig = {}) {
    super()
    this.config = this.#bindCacheCallbacks(callbacks)
  }

  override notify(event: MutationCacheNotifyEvent): void {
    if (event.type === 'observerAdded') {
      const observers = this.#observers.get(event.mutation) ?? new Set()
      this.#observers.set(event.mutation, observers.add(event.observer))
    } else if (event.type === 'observerRemoved') {
      this.#observers.get(event.mutation)?.delete(event.observer)
    } else if (event.type === 'removed') {
      this.#observers.delete(event.mutation)
    }
    super.notify(event)
  }

  /** Called when the query client is emptied after a sign-out. */
  override clear(): void {
    const observers = [...this.#observers.values()].flatMap((ofMutation) => [...ofMutation])
    for (const observer of observers) observer.reset()
    super.clear()
  }

  override build<Data, Failure, Variables, Prepared>(
    client: Client,
    options: MutationOptions<Data, Failure, Variables, Prepared>,
    state?: MutationState<Data, Failure, Variables, Prepared>,
  ): Mutation<Data, Failure, Variables, Prepared> {
    const mutation = super.build(client, options, state)
    const owner = new Owner(client)
    this.#owners.set(mutation, owner)
    // The library replaces a running mutation's options when its component renders, so they are wrapped
    // each time.
    const setOptions = mutation.setOptions.bind(mutation)
    mutation.setOptions = (next) => setOptions(bindOptions(owner, next))
    mutation.setOptions(mutation.options)
    return mutation
  }

  #bindCacheCallbacks(callbacks: MutationCacheConfig): MutationCacheConfig {
    const { onMutate, onSuccess, onError, onSettled } = callbacks
    const ownerOf = (mutation: object): Owner | undefined => this.#owners.get(mutation)
    return {
      onMutate: (variables, mutation, context) =>
        ownerOf(mutation)?.runCallback(() => onMutate?.(variables, mutation, context)),
      onSuccess: (data, variables, prepared, mutation, context) =>
        ownerOf(mutation)?.runCallback(() =>
          onSuccess?.(data, variables, prepared, mutation, context),
        ),
      onError: (error, variables, prepared, mutation, context) =>
        ownerOf(mutation)?.runAfterFailure(() =>
          onError?.(error, variables, prepared, mutation, context),
        ),
      onSettled: (data, error, variables, prepared, mutation, context) => {
        const run = () => onSettled?.(data, error, variables, prepared, mutation, context)
        return error ? ownerOf(mutation)?.runAfterFailure(run) : ownerOf(mutation)?.runCallback(run)
      },
    }
  }
}

function bindOptions<Data, Failure, Variables, Prepared>(
  owner: Owner,
  options: MutationOptions<Data, Failure, Variables, Prepared>,
): MutationOptions<Data, Failure, Variables, Prepared> {
  const { mutationFn, onMutate, onSuccess, onError, onSettled } = options
  return {
    ...options,
    mutationFn: mutationFn && ((...step) => owner.run(() => mutationFn(...step))),
    onMutate: onMutate && ((...step) => owner.runCallback(() => onMutate(...step))),
    onSuccess: onSuccess && ((...step) => owner.runCallback(() => onSuccess(...step))),
    onError: onError && ((...step) => owner.runAfterFailure(() => onError(...step))),
    onSettled:
      onSettled &&
      ((...step) => {
        const [, error] = step
        const run = () => onSettled(...step)
        return error ? owner.runAfterFailure(run) : owner.runCallback(run)
      }),
  }
}
