import { useValue } from '@legendapp/state/react';
import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { isLayerOpen } from '#/components/layers/useBrowserBack';
import { keyboard } from '#/device/keyboard';
import { sessionExpired$ } from '#/library/session/state';
import { useIsBanned } from '#/library/user/useIsBanned';
import { useUser } from '#/library/user/userContext';
import { announceWhatsNew } from './whatsNewState';

const NEXT_TRY_MS = 1000;

/** Opens the notes by themselves, once, when the user can work, has nothing else open and isn't typing. */
export const useAutoOpenWhatsNew = (shouldAutoOpen: boolean): void => {
  const { onboardingCompleted } = useUser();
  const isExpired = useValue(sessionExpired$);
  const isBanned = useIsBanned();
  const hasOpened = useRef(false);
  // False during the first steps of another clinic, beneath which this one stays mounted.
  const isInFront = useIsFocused();
  const isDue = shouldAutoOpen && onboardingCompleted && !isExpired && !isBanned && isInFront;
  useEffect(() => {
    if (!isDue || hasOpened.current) return;
    const tryToOpen = () => {
      if (isLayerOpen() || keyboard.isTyping()) return;
      clearInterval(timer);
      hasOpened.current = true;
      announceWhatsNew();
    };
    const timer = setInterval(tryToOpen, NEXT_TRY_MS);
    tryToOpen();
    return () => clearInterval(timer);
  }, [isDue]);
};
