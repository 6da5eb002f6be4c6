import type { SecureStorage } from '@/core/nativeSecureStorage'

import { setAdapterClass } from '../identityServer'
import { keepTokensIn } from '../webTokenStorage'
import { openSecureTokens } from './secureTokens'
import { createShellAdapter } from './ShellAdapter'
import type { SignInPlugins } from './signInWindow'

interface ShellPlugins extends SignInPlugins {
  secureStorage: SecureStorage
  hasStartedBefore: () => Promise<boolean>
}

/** Before anybody asks who is signed in: from here on the session gets and keeps its tokens by the shell. */
export async function startShellSession({
  secureStorage,
  hasStartedBefore,
  ...plugins
}: ShellPlugins): Promise<void> {
  setAdapterClass(createShellAdapter(plugins))
  keepTokensIn(await openSecureTokens(secureStorage, hasStartedBefore))
}
