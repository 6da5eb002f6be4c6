import { createRecord } from '@/core/newRecords'
import { useWrite } from '@/core/queryHooks'
import { withTimeout } from '@/core/timeout'
import type { ClientListItem, NewClient } from '@/domain/client'

import { clientsApi } from './api'
import { listClientViews } from './queries'

type Name = Pick<NewClient, 'firstName' | 'lastName'>

const write = ({ firstName, lastName }: Name): string => `${firstName} ${lastName ?? ''}`.trim()

async function findNamesakes(client: Name): Promise<ClientListItem[]> {
  const name = write(client)
  const { items } = await clientsApi.getClients({ page: 1, pageSize: 100, searchTerm: name })
  return items.filter((item) => write(item) === name)
}

/** The longest wait for the list of clients, which is needed only if the answer gets lost. */
const READ_TIME = 5000
const readNamesakes = (client: Name): Promise<ClientListItem[] | undefined> =>
  withTimeout(findNamesakes(client), READ_TIME, 'Namesakes not read').catch(() => undefined)

const ENTERED = ['age', 'height', 'startWeight', 'goalId', 'levelId'] as const

/** Resolves to the new client's id. */
export function useCreateClient() {
  let namesakes: ReturnType<typeof readNamesakes> | undefined

  const { mutateAsync } = useWrite({
    write: createRecord({
      listKnown: async (client: NewClient) => (await namesakes) ?? readNamesakes(client),
      send: (client) => clientsApi.createClient(client),
      list: findNamesakes,
      // A namesake may have signed up meanwhile.
      async isIt({ id }, entered) {
        const client = await clientsApi.getClient(id)
        return client !== null && ENTERED.every((name) => client[name] === entered[name])
      },
    }),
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
