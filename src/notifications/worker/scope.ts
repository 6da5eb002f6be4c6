/** The worker by its own type: the application's other files run in pages. */
export const worker = globalThis as unknown as ServiceWorkerGlobalScope
