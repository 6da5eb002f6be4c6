/*
 * Records a set while the service is stopped and checks that it arrives after the restart. The
 * message about offline work has to show before the service ends, since the page is opened again
 * without it.
 */
import { readBody } from '../support/answers'
import { BENCH, CLIENT } from '../support/workout'
import { expect, signIn, test } from './browser'

test.use({ viewport: { width: 390, height: 844 } })

test('a workout recorded in a cellar is sent once there is a network', async ({
  tab,
  service,
  request,
}) => {
  await signIn(tab, CLIENT)
  await tab.getByText('Приложение готово работать offline').waitFor({ patience: 60_000 })
  await service.end()
  await tab.open('/c')
  await tab.getByRole('button', { name: 'Начать тренировку' }).click()
  const bench = tab.getByRole('article').having(tab.getByRole('heading', { name: BENCH }))
  await bench.getByRole('button', { name: 'Выполнено' }).click()
  // Proves that the set was queued. Without this, the later wait for its disappearance could pass
  // at once.
  await bench.getByText('В очереди').waitFor()

  await service.restart('SIGTERM')
  await bench.getByText('В очереди').waitUntilGone({ patience: 60_000 })
  const path = '/_control/requests?path=/api/v1.0/my/workout-results'
  // The arrays must also agree in length, so a result sent twice fails.
  expect(await readBody(request.get(path))).toMatchObject([{ method: 'POST', status: 201 }])
})
