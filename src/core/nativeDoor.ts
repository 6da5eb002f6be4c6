/**
 * Only start-up in a native shell knows its plugins; the rooms below reach them through doors. Gives
 * the function that hands a plugin in, and the one that gets it. No promise may lead to a plugin: it
 * answers to every name, also to `then`, and would never arrive.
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
