/*
 * Switches sign-in to the native shell: the adapter class built from the sign-in plugins is set
 * first, then the token storage is replaced.
 */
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

/** Call this before `useAuthStore().init`: it replaces the adapter and the storage of tokens. */
export async function startShellSession({
  secureStorage,
  hasStartedBefore,
  ...plugins
}: ShellPlugins): Promise<void> {
  setAdapterClass(createShellAdapter(plugins))
  // Until the secure storage has opened, tokens are still read from the earlier place, so callers
  // must await the whole function.
  keepTokensIn(await openSecureTokens(secureStorage, hasStartedBefore))
}
