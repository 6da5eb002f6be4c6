/**
 * Safari freezes a page that is left, including its open database transactions, which block the next page.
 * So these are aborted on `pagehide`, and repeated if the page is shown again.
 */
interface Transaction {
  abort: () => void
}

/** Registers a transaction to abort when the page is left. */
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
    // The transaction has ended already.
  }
}

/** Call this if the next page will finish this one's work. If this page is shown again, it then reloads. */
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

/** Runs the action when a frozen page is shown again, since it has missed the messages of other tabs. */
export function onReturn(action: () => void): void {
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted) action()
  })
}

/**
 * Runs a transaction, and repeats it if the page was left meanwhile. For transactions with several
 * dependent requests, which can't be committed at once.
 */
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
