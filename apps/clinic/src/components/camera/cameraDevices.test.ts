/*
 * Checks the pure helpers of the camera picker on plain lists, with no device or rendering.
 */
import { expect, it } from 'vitest';
import { cameraLabel, cameraPickerMode, nextCameraId } from './cameraDevices';

const devices = ['a', 'b', 'c'].map((deviceId) => ({ deviceId, label: '' }));

it('goes from one camera to the next, and back to the first', () => {
  // An unknown or undefined id has the index -1, and -1 + 1 leads to the first camera.
  const visited = ['a', 'b', 'c', undefined, 'unplugged'].map((id) => nextCameraId(devices, id));
  expect(visited).toEqual(['b', 'c', 'a', 'a', 'a']);
  // `% 0` gives NaN, and no entry has that index.
  expect(nextCameraId([], 'a')).toBeUndefined();
});

it('offers a choice only between several cameras', () => {
  expect([0, 1, 2, 3].map(cameraPickerMode)).toEqual(['none', 'none', 'toggle', 'select']);
});

it('numbers cameras without a name', () => {
  expect([cameraLabel(' ', 0), cameraLabel(' USB ', 1)]).toEqual(['الكاميرا 1', 'USB']);
});
