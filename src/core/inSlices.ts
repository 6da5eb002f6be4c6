/** Milliseconds of work between pauses, short enough for the page to stay responsive. */
const SLICE = 10

const letThePageWork = (): Promise<void> => new Promise((resolve) => setTimeout(resolve))

/** Iterates with pauses in between, so that long work on many items doesn't block the page. */
export async function* inSlices<Item>(items: Iterable<Item>): AsyncGenerator<Item, void> {
  let began = performance.now()
  for (const item of items) {
    yield item
    if (performance.now() - began < SLICE) continue
    await letThePageWork()
    began = performance.now()
  }
}
