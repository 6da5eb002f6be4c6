/**
 * Passes messages between tabs over a named `BroadcastChannel`. A channel doesn't deliver to the
 * object that posts, so `send` first calls this tab's listeners directly, with `isFromHere` true,
 * and then posts for the others.
 */
export type TabsListener<Message> = (message: Message, isFromHere: boolean) => void

/** Sends messages to all tabs including this one. */
export class TabsSignal<Message> {
  readonly #channel: BroadcastChannel
  readonly #listeners = new Set<TabsListener<Message>>()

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

  listen(listener: TabsListener<Message>): () => void {
    // A set holds a function once: a listener added twice is called once, and either returned
    // function removes it.
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  #tell(message: Message, isFromHere: boolean): void {
    for (const listener of this.#listeners) listener(message, isFromHere)
  }
}
