import { useValue } from '@legendapp/state/react';
import { useEffect, useRef } from 'react';
import { sessionExpired$ } from '../../library/session/state';
import { useIsBanned } from '../../library/user/useIsBanned';
import { useUser } from '../../library/user/userContext';
import { announceWhatsNew } from './whatsNewState';

/** Opens the notes by themselves, once, for somebody who can work. */
export const useAutoOpenWhatsNew = (shouldAutoOpen: boolean): void => {
  const { onboardingCompleted } = useUser();
  const isExpired = useValue(sessionExpired$);
  const isBanned = useIsBanned();
  const hasOpened = useRef(false);
  const isDue = shouldAutoOpen && onboardingCompleted && !isExpired && !isBanned;
  useEffect(() => {
    if (!isDue || hasOpened.current) return;
    hasOpened.current = true;
    announceWhatsNew();
  }, [isDue]);
};
