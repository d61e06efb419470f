import { lazyModule } from '#/components/lazyPart';
import type { UploadedFile } from './UploadedFile';

const loadReader = lazyModule(() => import('exifreader'));

/** What a camera notes of a photo stands before the picture. */
const NOTES_BYTES = 256 * 1024;
const WALL_CLOCK = /^(\d{4}):(\d\d):(\d\d) (\d\d):(\d\d):(\d\d)/;

/** When a photo was taken, by the camera's clock as if it showed the time of this place; null where it doesn't say. */
export const readTakenAt = async (file: Pick<UploadedFile, 'readStart' | 'type'>): Promise<string | null> => {
  if (file.type !== 'image') return null;
  try {
    const [{ default: ExifReader }, start] = await Promise.all([loadReader(), file.readStart(NOTES_BYTES)]);
    const tags = ExifReader.load(start.buffer as ArrayBuffer);
    const clock = WALL_CLOCK.exec(String(tags.DateTimeOriginal?.description ?? ''));
    if (!clock) return null;
    return new Date(`${clock.slice(1, 4).join('-')}T${clock.slice(4).join(':')}`).toISOString();
  } catch {
    // Many pictures have no such notes.
    return null;
  }
};
