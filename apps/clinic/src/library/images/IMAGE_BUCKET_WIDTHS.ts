import { PixelRatio } from 'react-native';

const MAX_RATIO = 3;
const ratio = Math.min(PixelRatio.get(), MAX_RATIO);

/** The widths of profile pictures, in pixels: only three, so that one download serves many places. */
export const IMAGE_BUCKET_WIDTHS = {
  sm: Math.ceil(32 * ratio),
  md: Math.ceil(64 * ratio),
  lg: Math.ceil(128 * ratio),
};

export type ImageBucket = keyof typeof IMAGE_BUCKET_WIDTHS;
