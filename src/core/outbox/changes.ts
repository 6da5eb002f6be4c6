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

/** Returns the function that removes the listener, like `onDelivery`. */
export const onQueueChange = (listener: () => void): (() => void) => queueChange.listen(listener)
export const onDelivery = (listener: TabsListener<Delivery>): (() => void) =>
  delivery.listen(listener)
