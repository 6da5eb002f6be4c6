import { handOn } from './visit'
import { deviceValues } from './webStorage'

/**
 * For asynchronous work that a closing page can't finish, such as a write to an object database. On
 * `pagehide` its input is saved synchronously, and the next page does the work. The input must be plain
 * data, and the work may be done twice.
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
      // One page's input after the other's, since the latest must win.
      // eslint-disable-next-line no-await-in-loop
      await Promise.allSettled(all.map(run))
    }
  }

  let recovery = Promise.resolve()
  return {
    run,
    /** Call this before reading what the work stores. */
    recover: () => (recovery = recovery.then(recoverAll)),
  }
}
