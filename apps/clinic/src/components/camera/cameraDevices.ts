import type { CameraDevice } from '#/device/camera';

/** How to change between so many cameras. */
export const cameraPickerMode = (count: number) => (count < 2 ? 'none' : count === 2 ? 'toggle' : 'select');

/** The one after the current, and after the last the first again. */
export const nextCameraId = (devices: readonly CameraDevice[], currentId: string | undefined): string | undefined =>
  devices[(devices.findIndex(({ deviceId }) => deviceId === currentId) + 1) % devices.length]?.deviceId;

/** Browsers keep the names to themselves until a camera was allowed. */
export const cameraLabel = (label: string, index: number, writeNumber: (number: number) => string = String) =>
  label.trim() || `الكاميرا ${writeNumber(index + 1)}`;
