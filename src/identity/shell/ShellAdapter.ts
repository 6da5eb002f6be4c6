/*
 * Lets the Keycloak adapter sign in through `authenticateNative`, so the page keeps running
 * instead of being redirected. The configuration decides at construction whether `login` asks for
 * registration. Returned tokens go through `installTokens`, which fills the fields that the
 * inherited methods work with.
 */
import Keycloak, {
  type KeycloakConfig,
  type KeycloakInitOptions,
  type KeycloakLoginOptions,
} from 'keycloak-js'

import { endpointUrl } from '../identityServer'
import { installTokens } from '../session/tokens'
import { authenticateNative, logoutNative } from './nativeAuth'
import type { SignInPlugins } from './signInWindow'

function isForRegistration(config: KeycloakConfig | string): boolean {
  const provider = typeof config === 'object' && 'oidcProvider' in config && config.oidcProvider
  return (
    typeof provider === 'object' && provider.authorization_endpoint === endpointUrl('registrations')
  )
}

/** Signs in and out in a separate window instead of leaving the page. */
export function createShellAdapter(plugins: SignInPlugins): typeof Keycloak {
  return class ShellAdapter extends Keycloak {
    readonly #registers: boolean

    constructor(config: KeycloakConfig | string) {
      super(config)
      this.#registers = isForRegistration(config)
    }

    /** `onLoad` asks for a silent sign-in in a hidden frame, which native shells don't support. */
    override async init(options: KeycloakInitOptions = {}): Promise<boolean> {
      return options.onLoad ? false : super.init(options)
    }

    override async login({ prompt, loginHint }: KeycloakLoginOptions = {}): Promise<void> {
      const wishes = { register: this.#registers, promptLogin: prompt === 'login', loginHint }
      const tokens = await authenticateNative(wishes, plugins)
      // Null means that the person closed the window. The adapter then stays as it was and `login`
      // still resolves, so callers must look at `authenticated`.
      if (tokens) installTokens(this, tokens, Date.now())
    }

    override async logout(): Promise<void> {
      // Only the server is told: the adapter's own token fields stay set.
      if (this.refreshToken) await logoutNative(this.refreshToken)
    }
  }
}
