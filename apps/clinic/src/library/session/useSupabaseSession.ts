import { useValue } from '@legendapp/state/react';
import { type AuthSession, session$ } from './state';

/** The session or null, and whether it is still being established. */
export const useSupabaseSession = (): readonly [AuthSession | null, { isFetching: boolean }] => {
  const session = useValue(session$);
  return [session ?? null, { isFetching: session === undefined }];
};
