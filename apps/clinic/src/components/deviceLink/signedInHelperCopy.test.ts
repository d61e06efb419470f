import { expect, it } from 'vitest';
import { type DeviceKind, helperCopy } from './helperCopy';
import { signedInHelperCopy } from './signedInHelperCopy';

// The device that is signed in, whether it has a camera, and the device that it signs in.
it.each<[DeviceKind, boolean, DeviceKind]>([
  ['phone', true, 'computer'],
  ['phone', true, 'tablet'],
  ['phone', false, 'phone'],
  ['tablet', true, 'phone'],
  ['computer', false, 'phone'],
])('the instructions on a %s (camera: %s) name a button that exists on a %s', (kind, hasBackCamera, other) => {
  for (const gender of ['male', 'female'] as const) {
    const label = signedInHelperCopy(kind, hasBackCamera, gender).match(/«(.+)»/)?.[1];
    expect(helperCopy(other).actions.map((action) => action.label)).toContain(label);
  }
});
