import { useEffect, useState } from 'react';
import { getSupportSession } from './supportSession';
import { withoutEndSlashes } from './withoutEndSlashes';

/** Where the helpdesk's files lie; null until that is known, and where there is no session. */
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
