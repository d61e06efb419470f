import { requireOptionalNativeModule } from 'expo';
import { type NativePosture, UNKNOWN_POSTURE } from './NativePosture';

export type { NativePosture };

type NativeModule = {
  getCurrent(): NativePosture;
  addListener(event: 'onChange', listener: (posture: NativePosture) => void): { remove(): void };
};

// Builds without it run on; their device counts as flat.
const native = requireOptionalNativeModule<NativeModule>('DevicePosture');

export const getCurrentPosture = (): NativePosture => native?.getCurrent() ?? UNKNOWN_POSTURE;

/** Calls the listener at every change; returns the remover. */
export const addPostureListener = (listener: (posture: NativePosture) => void) => {
  const subscription = native?.addListener('onChange', listener);
  return () => subscription?.remove();
};
