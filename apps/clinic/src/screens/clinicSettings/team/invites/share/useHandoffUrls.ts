import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { identity } from '#/device/identity';
import { env$, initialEnv } from '#/library/environment/environment';
import { resolveHandoffUrls } from './resolveHandoffUrls';

/** Where the invited person finds the application. */
export const useHandoffUrls = () => {
  const { name, website, appBaseUrl } = useValue(env$);
  return useMemo(
    () =>
      resolveHandoffUrls({
        // A local server has its website itself: the address of its application tells nothing about that.
        origin: name === initialEnv.name ? undefined : identity.pageOrigin,
        envWebsite: website,
        envAppBaseUrl: appBaseUrl,
      }),
    [name, website, appBaseUrl],
  );
};
