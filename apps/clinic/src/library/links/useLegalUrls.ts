/*
 * Derives the legal pages' addresses from the configured website; trailing slashes are cut so that
 * none is doubled.
 */
import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { env$ } from '../environment/environment';

export const useLegalUrls = () => {
  const website = useValue(env$.website).replace(/\/+$/, '');
  return useMemo(
    () => ({
      privacyUrl: `${website}/privacy`,
      termsUrl: `${website}/terms`,
      deleteAccountUrl: `${website}/delete-account`,
    }),
    [website],
  );
};
