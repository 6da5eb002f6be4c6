import { TabsSignal, type TabsListener } from '../tabsSignal'
import type { OutboxOp } from './types'

/** A write that the service has accepted. */
export interface Delivery {
  op: OutboxOp
  /** The id of the created record; empty if the service didn't send it. */
  serverId: string
}

export const queueChange = new TabsSignal<null>('palvano-outbox-changed')
export const delivery = new TabsSignal<Delivery>('palvano-outbox-delivered')

/** Both functions return the one that removes the listener. */
export const onQueueChange = (listener: () => void): (() => void) => queueChange.listen(listener)
export const onDelivery = (listener: TabsListener<Delivery>): (() => void) =>
  delivery.listen(listener)
