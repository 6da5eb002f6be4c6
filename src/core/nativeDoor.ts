/**
 * Returns a setter, by which start-up hands in a plugin of the Android or iOS application, and a getter for
 * everybody else. Never resolve a promise to a plugin: plugins are proxies that also answer to `then`, and
 * the promise would never settle.
 */
export function createNativeDoor<Plugin>(): [(given: Plugin) => void, () => Plugin] {
  let plugin: Plugin | undefined
  return [
    (given) => void (plugin = given),
    () => {
      if (!plugin) throw new Error('Only a native shell can do this')
      return plugin
    },
  ]
}
