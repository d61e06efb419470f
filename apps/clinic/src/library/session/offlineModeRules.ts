import type { AuthChangeEvent } from '@supabase/auth-js';
import type { Identity } from '#/device/identity';

type Platform = Identity['platform'];

// Only browsers forbid work without a network after a sign-out: the next user of a shared computer must find no data.

export const shouldDisableOfflineOnSignOut = (event: AuthChangeEvent, isExplicit: boolean, platform: Platform) =>
  platform === 'web' && event === 'SIGNED_OUT' && isExplicit;

export const shouldEnableOfflineOnSignIn = (
  event: AuthChangeEvent,
  hasSession: boolean,
  isOfflineByDefault: boolean,
  platform: Platform,
) => platform === 'web' && isOfflineByDefault && hasSession && (event === 'SIGNED_IN' || event === 'INITIAL_SESSION');
