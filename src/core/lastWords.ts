import { handOn } from './visit'
import { deviceValues } from './webStorage'

/**
 * The device takes a moment to store something, and a page that ends can't wait for that. What it writes
 * down at once instead is stored by the next page. The work must be told by plain data, and may be done
 * twice.
 */
export function outliveThePage<Words, Result>(
  key: string,
  work: (words: Words) => Promise<Result>,
) {
  const onTheWay = new Set<Words>()

  async function run(words: Words): Promise<Result> {
    onTheWay.add(words)
    try {
      return await work(words)
    } finally {
      onTheWay.delete(words)
    }
  }

  window.addEventListener('pagehide', () => {
    const last = JSON.stringify([...onTheWay])
    if (onTheWay.size > 0 && deviceValues.write(key + Date.now(), last)) handOn()
  })

  async function recoverAll(): Promise<void> {
    const left = deviceValues.listKeys().filter((name) => name.startsWith(key))
    for (const name of left.sort()) {
      const all: Words[] = JSON.parse(deviceValues.read(name) ?? '[]')
      deviceValues.remove(name)
      // Their transactions follow one another by themselves.
      // eslint-disable-next-line no-await-in-loop
      await Promise.allSettled(all.map(run))
    }
  }

  let recovery = Promise.resolve()
  return {
    run,
    /** For whoever is about to read what is stored. */
    recover: () => (recovery = recovery.then(recoverAll)),
  }
}
