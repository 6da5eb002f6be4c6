import { ExplainedError, isNetworkFailure } from '@/core/errors'

const UNCONFIRMED =
  'Не удалось подтвердить отправку. Текст сохранён. Проверьте соединение перед повторной отправкой.'

/** After a lost answer, warns instead of retrying: it can't be checked whether the message has arrived. */
export async function sendLetter<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  try {
    return await send()
  } catch (error) {
    throw isNetworkFailure(error) ? new ExplainedError(UNCONFIRMED) : error
  }
}
