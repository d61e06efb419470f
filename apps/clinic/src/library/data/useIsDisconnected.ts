import { useEffect, useState } from 'react';
import { useSystemStatus } from './liveQueries';

/** Each start takes a moment to connect, and so does each change of network. */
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
