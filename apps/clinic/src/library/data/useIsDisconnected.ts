import { useEffect, useState } from 'react';
import { useSystemStatus } from './liveQueries';

/** The time that connecting may take at a start or after a change of network, before it counts as disconnected. */
const CONNECTING_MS = 4000;

/** Whether the server has been out of reach for a while, also where there seems to be a network. */
export const useIsDisconnected = () => {
  const { connected } = useSystemStatus();
  const [isLasting, setIsLasting] = useState(false);
  useEffect(() => {
    if (connected) return;
    const timer = setTimeout(() => setIsLasting(true), CONNECTING_MS);
    return () => {
      clearTimeout(timer);
      setIsLasting(false);
    };
  }, [connected]);
  return isLasting && !connected;
};
