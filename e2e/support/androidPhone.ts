import { PHONE } from './clinic.ts';

/**
 * A phone whose browser also names itself as one: the application offers some things only there, such as the camera.
 */
export const ANDROID_PHONE = {
  ...PHONE,
  userAgent: 'Mozilla/5.0 (Linux; Android 15; Pixel 9) AppleWebKit/537.36 Chrome/140.0.0.0 Mobile Safari/537.36',
};
