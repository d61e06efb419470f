import { readAssuranceClaims } from '@quorvelane/domain/permissions';
import { needsMfaVerification } from '#/library/session/assuranceLevels';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';

/** Whether a second factor must be given before the console opens, and if so, whether the account has one. */
export const usePlatformMfaGate = (): { needsMfa: boolean; isEnrolled: boolean } => {
  const [session] = useSupabaseSession();
  return {
    needsMfa: readAssuranceClaims(session?.access_token ?? '').aal !== 'aal2',
    isEnrolled: needsMfaVerification(session),
  };
};
