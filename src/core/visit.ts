/**
 * Safari puts a page that is left aside as it is, with what it has begun in its databases, and the next
 * page waits for that. So nothing stays open there: it is given up, and begins anew when people come back.
 */
interface Transaction {
  abort: () => void
}

/** Gives up the transaction when the page is left, as long as the work goes on. */
type Hold = (transaction: Transaction) => void

const held = new Set<Transaction>()
let isAway = false
let here = Promise.resolve()
let comeBack = (): void => undefined
let isHandedOn = false

function giveUp(transaction: Transaction): void {
  try {
    transaction.abort()
  } catch {
    // It ends by itself: nothing of it waits for the page any more.
  }
}

/** Another page does what this one could not finish: whoever comes back needs to see what came of it. */
export function handOn(): void {
  isHandedOn = true
}

window.addEventListener('pagehide', () => {
  isAway = true
  here = new Promise((resolve) => {
    comeBack = resolve
  })
  held.forEach(giveUp)
})

window.addEventListener('pageshow', () => {
  if (isHandedOn) return location.reload()
  isAway = false
  comeBack()
})

/** While a page was put aside, other tabs have told it nothing. */
export function onReturn(action: () => void): void {
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted) action()
  })
}

/** For work that needs an answer of the database before it can go on in the same transaction. */
export async function repeatAfterReturn<Result>(
  work: (hold: Hold) => Promise<Result>,
): Promise<Result> {
  const own: Transaction[] = []
  const visit = here
  await visit
  try {
    return await work((transaction) => {
      if (isAway) giveUp(transaction)
      held.add(transaction)
      own.push(transaction)
    })
  } catch (error) {
    if (visit === here) throw error
  } finally {
    own.forEach((transaction) => held.delete(transaction))
  }
  return repeatAfterReturn(work)
}
