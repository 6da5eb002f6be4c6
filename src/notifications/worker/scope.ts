/** `globalThis` with the type of a service worker, since the project's types are those of pages. */
export const worker = globalThis as unknown as ServiceWorkerGlobalScope
