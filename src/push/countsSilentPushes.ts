/**
 * Safari counts each push that shows no notification, also while a page is in front, and ends the
 * subscription at the third.
 */
export async function countsSilentPushes(
  worker: ServiceWorkerRegistration | undefined,
): Promise<boolean> {
  // Browsers without pushes have no manager.
  const subscription = await worker?.pushManager?.getSubscription()
  return Boolean(subscription && new URL(subscription.endpoint).host.endsWith('push.apple.com'))
}
