import type { OutboxOp } from './types'

type Listener<Message> = (message: Message, isFromHere: boolean) => void

/** Told to all tabs, this one included. */
class TabsSignal<Message> {
  readonly #channel: BroadcastChannel
  readonly #listeners = new Set<Listener<Message>>()

  constructor(name: string) {
    this.#channel = new BroadcastChannel(name)
    this.#channel.addEventListener('message', ({ data }: MessageEvent<Message>) =>
      this.#tell(data, false),
    )
  }

  send(message: Message): void {
    this.#tell(message, true)
    // eslint-disable-next-line unicorn/require-post-message-target-origin -- a channel has none
    this.#channel.postMessage(message)
  }

  listen(listener: Listener<Message>): () => void {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  #tell(message: Message, isFromHere: boolean): void {
    for (const listener of this.#listeners) listener(message, isFromHere)
  }
}

/** A write that the server has taken. */
export interface Delivery {
  op: OutboxOp
  /** Of what the write has created; empty when the server did not say. */
  serverId: string
}

export const queueChange = new TabsSignal<null>('palvano-outbox-changed')
export const delivery = new TabsSignal<Delivery>('palvano-outbox-delivered')

/** For whoever shows what waits here. Both return the function that ends the listening. */
export const onQueueChange = (listener: () => void): (() => void) => queueChange.listen(listener)
export const onDelivery = (listener: Listener<Delivery>): (() => void) => delivery.listen(listener)
