import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';

/** How a phone with a hinge is held; `segments` is 2 while the hinge splits its screen. */
export type DevicePosture = {
  posture: 'unsupported' | 'continuous' | 'folded';
  segments: number;
  isFoldable: boolean;
};

export const INITIAL_POSTURE: DevicePosture = { posture: 'unsupported', segments: 1, isFoldable: false };
export const devicePosture$ = observable(INITIAL_POSTURE);
export const useDevicePosture = (): DevicePosture => useValue(devicePosture$);

type Reported = Pick<DevicePosture, 'posture' | 'segments'> & { isFoldable?: boolean | null };

export const setDevicePosture = ({ posture, segments, isFoldable }: Reported) =>
  devicePosture$.set({
    posture,
    segments,
    // A device that was folded once can be folded.
    isFoldable: isFoldable ?? (devicePosture$.peek().isFoldable || posture === 'folded' || segments === 2),
  });
