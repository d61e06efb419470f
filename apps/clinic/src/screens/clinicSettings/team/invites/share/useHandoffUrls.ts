import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { identity } from '#/device/identity';
import { env$, initialEnv } from '#/library/environment/environment';
import { resolveHandoffUrls } from './resolveHandoffUrls';

/** The addresses at which the invited person finds the application. */
export const useHandoffUrls = () => {
  const { name, website, appBaseUrl } = useValue(env$);
  return useMemo(
    () =>
      resolveHandoffUrls({
        // A local server serves its own website, which can't be derived from the address of the application.
        origin: name === initialEnv.name ? undefined : identity.pageOrigin,
        envWebsite: website,
        envAppBaseUrl: appBaseUrl,
      }),
    [name, website, appBaseUrl],
  );
};
