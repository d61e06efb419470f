import type { CameraDevice } from '#/device/camera';

/** How people change between this many cameras. */
export const cameraPickerMode = (count: number) => (count < 2 ? 'none' : count === 2 ? 'toggle' : 'select');

/** The id of the camera after the current one; after the last comes the first. */
export const nextCameraId = (devices: readonly CameraDevice[], currentId: string | undefined): string | undefined =>
  devices[(devices.findIndex(({ deviceId }) => deviceId === currentId) + 1) % devices.length]?.deviceId;

/** The camera's name, or its number: browsers tell the names only once a camera was allowed. */
export const cameraLabel = (label: string, index: number, writeNumber: (number: number) => string = String) =>
  label.trim() || `الكاميرا ${writeNumber(index + 1)}`;
