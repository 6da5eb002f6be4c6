import { TabsSignal, type TabsListener } from '../tabsSignal'
import type { OutboxOp } from './types'

/** A write that the server has taken. */
export interface Delivery {
  op: OutboxOp
  /** Of what the write has created; empty when the server did not say. */
  serverId: string
}

export const queueChange = new TabsSignal<null>('palvano-outbox-changed')
export const delivery = new TabsSignal<Delivery>('palvano-outbox-delivered')

/** For whoever shows what waits here. Both return the function that ends the listening. */
export const onQueueChange = (listener: () => void): (() => void) => queueChange.listen(listener)
export const onDelivery = (listener: TabsListener<Delivery>): (() => void) =>
  delivery.listen(listener)
