import { Suspense } from 'react';
import { lazyPart } from '#/components/lazyPart';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';

const TermsQuestion = lazyPart(() => import('./TermsQuestion'));

/** Asks users to accept the terms if their account was created without that, as by an invitation. */
export function TermsOfServiceBanner() {
  const [session] = useSupabaseSession();
  if (!session || session.user.user_metadata?.terms_accepted_at) return null;
  return (
    <Suspense>
      <TermsQuestion />
    </Suspense>
  );
}
