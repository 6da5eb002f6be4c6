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

/** Nobody waits longer for what is needed only when an answer gets lost. */
const READ_TIME = 5000
const readNamesakes = (client: Name): Promise<string[] | undefined> =>
  withTimeout(findNamesakes(client), READ_TIME, 'Namesakes not read').catch(() => undefined)

/**
 * Creates a client and gives their id. People also sign up by themselves: whom a lost answer was about
 * is known by the name, among those who were not there before.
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
  const { mutateAsync } = useWrite(create, listClientViews, 'Ошибка при создании клиента')

  return {
    /** Reads ahead for the client who is about to be created. */
    prepare(client: Name): void {
      namesakes = readNamesakes(client)
    },
    create: mutateAsync,
  }
}
