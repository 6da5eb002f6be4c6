const { warn } = console

// The library warns that it prefers Node.js 22. What is used of it works with 20, too.
console.warn = () => undefined
export const { interactionPolicy, Provider } = await import('oidc-provider')
console.warn = warn
