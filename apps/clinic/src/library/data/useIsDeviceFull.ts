import { useValue } from '@legendapp/state/react';
import { useSystem, useSystemStatus } from './liveQueries';

/** Whether nothing more arrives because this device is full. Another tab may have gone on, for all of them. */
export const useIsDeviceFull = (): boolean => {
  const { isDeviceFull$ } = useSystem();
  const { connected } = useSystemStatus();
  return useValue(() => isDeviceFull$?.get() ?? false) && !connected;
};
