import { useValue } from '@legendapp/state/react';
import type { Href } from 'expo-router';
import { useRef, useState } from 'react';
import { usePlatformPermissionChecker } from '#/library/permissions/platformPermissionChecker';
import { sessionExpired$ } from '#/library/session/state';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { setupHref } from '../onboarding/setup/setupHref';
import { useInitialSetup } from '../onboarding/setup/useInitialSetup';
import { useOnboardingResume } from '../onboarding/setup/useOnboardingResume';

/** A redirect later than this could interrupt somebody's work. The next start asks again. */
const LED_AWAY_WITHIN_MS = 5000;

/**
 * The page to which a new user is redirected from the clinic, if any. A user with a clinic sees it at once, and is led
 * back to its setup only if the server requires that soon after the start. A user who has just lost their only clinic
 * stays, and is told so here.
 */
export const useFirstSteps = (isBanned: boolean): Href | null => {
  const { isLoading, requiresUserInitialSetup } = useInitialSetup();
  const { target } = useOnboardingResume();
  // Also a clinic whose own row has yet to arrive.
  const hasClinic = useNullableOrganization().allOrganizations.length > 0;
  const hadClinic = useRef(false);
  hadClinic.current ||= hasClinic;
  const isOperator = usePlatformPermissionChecker() !== null;
  const isExpired = useValue(sessionExpired$);
  const [openedAt] = useState(Date.now);

  if (isBanned || isExpired || isOperator) return null;
  if (target) return Date.now() - openedAt < LED_AWAY_WITHIN_MS ? setupHref(target) : null;
  return !isLoading && requiresUserInitialSetup && !hadClinic.current ? '/get-started' : null;
};
