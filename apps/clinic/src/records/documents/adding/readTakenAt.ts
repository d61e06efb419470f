import { lazyModule } from '#/components/lazyPart';
import type { UploadedFile } from './UploadedFile';

const loadReader = lazyModule(() => import('exifreader'));

/** Exif data stands before the picture itself: this much of the file has it. */
const EXIF_BYTES = 256 * 1024;
const WALL_CLOCK = /^(\d{4}):(\d\d):(\d\d) (\d\d):(\d\d):(\d\d)/;

/** When a photo was taken, by its Exif data; null without it. It names no time zone: the device's is assumed. */
export const readTakenAt = async (file: Pick<UploadedFile, 'readStart' | 'type'>): Promise<string | null> => {
  if (file.type !== 'image') return null;
  try {
    const [{ default: ExifReader }, start] = await Promise.all([loadReader(), file.readStart(EXIF_BYTES)]);
    const tags = ExifReader.load(start.buffer as ArrayBuffer);
    const clock = WALL_CLOCK.exec(String(tags.DateTimeOriginal?.description ?? ''));
    if (!clock) return null;
    return new Date(`${clock.slice(1, 4).join('-')}T${clock.slice(4).join(':')}`).toISOString();
  } catch {
    // The reader throws for pictures without Exif data, as many are.
    return null;
  }
};
