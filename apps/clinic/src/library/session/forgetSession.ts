import { batch } from '@legendapp/state';
import { storageKeyOf } from './readStoredSession';
import { session$, sessionExpired$ } from './state';
import { authStorage, supabase$ } from './supabase';

/** Leaves nothing of the session on this device, whatever the service says about it. */
export const forgetSession = async ({ isExpired }: { isExpired: boolean }) => {
  batch(() => {
    sessionExpired$.set(isExpired);
    session$.set(null);
  });
  const key = storageKeyOf(supabase$.peek().auth);
  if (key) await authStorage.removeItem(key);
};
