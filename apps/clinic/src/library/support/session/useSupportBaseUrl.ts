import { useEffect, useState } from 'react';
import { getSupportSession } from './supportSession';
import { withoutEndSlashes } from './withoutEndSlashes';

/** The address below which the helpdesk's files lie; null until it is known, and without a session. */
export const useSupportBaseUrl = (): string | null => {
  const [baseUrl, setBaseUrl] = useState<string | null>(null);
  useEffect(() => {
    let isMounted = true;
    void getSupportSession().then((session) => {
      if (isMounted) setBaseUrl(session && withoutEndSlashes(session.baseUrl));
    });
    return () => {
      isMounted = false;
    };
  }, []);
  return baseUrl;
};
