import { setAdapterClass } from '../identityServer'
import { keepTokensIn } from '../webTokenStorage'
import { openSecureTokens, type SecureStorage } from './secureTokens'
import { createShellAdapter } from './ShellAdapter'
import type { SignInPlugins } from './signInWindow'

interface ShellPlugins extends SignInPlugins {
  secureStorage: SecureStorage
}

/** Before anybody asks who is signed in: from here on the session gets and keeps its tokens by the shell. */
export async function startShellSession({
  secureStorage,
  ...plugins
}: ShellPlugins): Promise<void> {
  setAdapterClass(createShellAdapter(plugins))
  keepTokensIn(await openSecureTokens(secureStorage))
}
