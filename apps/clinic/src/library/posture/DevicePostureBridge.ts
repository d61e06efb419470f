import { useLayoutEffect } from 'react';
import { addPostureListener, getCurrentPosture, type NativePosture } from '#/device/posture';
import { setDevicePosture } from './devicePosture';

const take = ({ isFoldable, state, isSeparating }: NativePosture) =>
  setDevicePosture({
    isFoldable,
    posture: state === 'HALF_OPENED' ? 'folded' : 'continuous',
    segments: isSeparating ? 2 : 1,
  });

/** Lets the layout follow the hinge of the device. */
export function DevicePostureBridge() {
  // A layout effect, since it runs before the first paint: both panels must appear at once.
  useLayoutEffect(() => {
    take(getCurrentPosture());
    return addPostureListener(take);
  }, []);
  return null;
}
