import { createOnce } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { withTimeout } from '@/core/timeout'
import type { NewClient } from '@/domain/client'

import { clientsApi } from './api'
import { listClientViews } from './queries'

type Name = Pick<NewClient, 'firstName' | 'lastName'>

const write = ({ firstName, lastName }: Name): string => `${firstName} ${lastName ?? ''}`.trim()

async function findNamesakes(client: Name): Promise<string[]> {
  const name = write(client)
  const { items } = await clientsApi.getClients({ page: 1, pageSize: 100, searchTerm: name })
  return items.filter((item) => write(item) === name).map(({ id }) => id)
}

/** The longest wait for the list of clients, which is needed only if the answer gets lost. */
const READ_TIME = 5000
const readNamesakes = (client: Name): Promise<string[] | undefined> =>
  withTimeout(findNamesakes(client), READ_TIME, 'Namesakes not read').catch(() => undefined)

/**
 * Resolves to the new client's id. After a lost answer, the client is recognised by name among the new
 * ones, since others may have signed up by themselves meanwhile.
 */
export function useCreateClient() {
  let namesakes: ReturnType<typeof readNamesakes> | undefined

  const create = createOnce<NewClient, string[] | undefined, string>({
    toKey: write,
    remember: async (client) => (await namesakes) ?? readNamesakes(client),
    send: clientsApi.createClient,
    async find(client, before) {
      if (!before) return undefined
      return (await findNamesakes(client)).find((id) => !before.includes(id))
    },
  })
  const { mutateAsync } = useWrite({
    write: create,
    ifLost: 'looksItself',
    listStale: listClientViews,
    failure: 'Ошибка при создании клиента',
  })

  return {
    /** Reads the existing clients with this name in advance. */
    prepare(client: Name): void {
      namesakes = readNamesakes(client)
    },
    create: mutateAsync,
  }
}
