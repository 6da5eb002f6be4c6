/** An error that names the failed step, to help support find the cause. */
export class PushStepError extends Error {
  override name = 'PushStepError'
}

export async function inStep<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  try {
    return await work()
  } catch (error) {
    const reason = error instanceof Error ? `${error.name}: ${error.message}` : String(error)
    throw new PushStepError(`[push:${name}] ${reason}`, { cause: error })
  }
}
