import { ExplainedError, isNetworkFailure } from '@/core/errors'

const UNCONFIRMED =
  'Не удалось подтвердить отправку. Текст сохранён. Проверьте соединение перед повторной отправкой.'

/** Nobody can look up whether a letter has arrived, and people would write it twice. */
export async function sendLetter<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  try {
    return await send()
  } catch (error) {
    throw isNetworkFailure(error) ? new ExplainedError(UNCONFIRMED) : error
  }
}
