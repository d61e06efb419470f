import type { AuthChangeEvent } from '@supabase/auth-js';
import type { Identity } from '#/device/identity';

type Platform = Identity['platform'];

// A shared computer's browser keeps no clinic data ready for the next person; a phone is its owner's.

export const shouldDisableOfflineOnSignOut = (event: AuthChangeEvent, isExplicit: boolean, platform: Platform) =>
  platform === 'web' && event === 'SIGNED_OUT' && isExplicit;

export const shouldEnableOfflineOnSignIn = (
  event: AuthChangeEvent,
  hasSession: boolean,
  isOfflineByDefault: boolean,
  platform: Platform,
) => platform === 'web' && isOfflineByDefault && hasSession && (event === 'SIGNED_IN' || event === 'INITIAL_SESSION');
