import { expect, it } from 'vitest';
import { type DeviceKind, helperCopy } from './helperCopy';
import { signedInHelperCopy } from './signedInHelperCopy';

// The device that lets another in, and the one that is let in.
it.each<[DeviceKind, boolean, DeviceKind]>([
  ['phone', true, 'computer'],
  ['phone', true, 'tablet'],
  ['phone', false, 'phone'],
  ['tablet', true, 'phone'],
  ['computer', false, 'phone'],
])('a %s, with a camera: %s, names a button that a %s has', (kind, hasBackCamera, other) => {
  for (const gender of ['male', 'female'] as const) {
    const label = signedInHelperCopy(kind, hasBackCamera, gender).match(/«(.+)»/)?.[1];
    expect(helperCopy(other).actions.map((action) => action.label)).toContain(label);
  }
});
