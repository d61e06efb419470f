import type { Ability } from '@quorvelane/domain/permissions';
import { useGlobalSearchParams, useIsFocused, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useCan } from '../../permissions/useCan';

/**
 * Opens a list's form for a new record when a link asks for it, as "/patients?new=patient" does. The link is used up
 * by it: a reload doesn't open the form again, and a second press on the same link does.
 */
export const useNewRecordLink = (name: string, ability: Ability, open: () => void) => {
  const { new: wanted } = useGlobalSearchParams<{ new?: string }>();
  const { setParams } = useRouter();
  const { ok } = useCan(ability);
  const isAsked = useIsFocused() && wanted === name;
  useEffect(() => {
    if (!isAsked) return;
    // At the start of the application the navigators around the list come into being a moment after it.
    const timer = setTimeout(() => {
      setParams({ new: undefined });
      if (ok) open();
    });
    return () => clearTimeout(timer);
  }, [isAsked, ok, open, setParams]);
};
