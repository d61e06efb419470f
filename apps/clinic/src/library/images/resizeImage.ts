import { type EncodedPicture, encodePicture } from '#/device/images';
import { createLogger } from '../logging/createLogger';

const logger = createLogger('ResizeImage');

/** A copy of a picture, `width` pixels wide; null when the device can't make one, as of a file that is no picture. */
export const resizeImage = async (uri: string, width: number, compress = 0.6): Promise<EncodedPicture | null> => {
  try {
    return await encodePicture(uri, width, compress);
  } catch (error) {
    logger.warn('Failed to resize image', error);
    return null;
  }
};
