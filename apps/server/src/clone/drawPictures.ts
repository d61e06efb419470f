/*
 * Draws a fixed set of pictures, each in two sizes, and pairs the large one's bytes with the
 * document columns that describe it. The random numbers start from a constant, and the pictures
 * are drawn one after another, since the number drawn so far decides what the next one shows.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { rest } from '../jobs/inSteps.ts';
import { encodePng, makeRadiographs } from '../sampleClinics/drawRadiograph.ts';
import { makeRandom } from '../sampleClinics/random.ts';

const PICTURES = 6;
const LARGE = { width: 660, height: 330 };
const SMALL = { width: 220, height: 110 };
const SHADES = 24;
const PLACES = 28;

export type Picture = {
  content: Buffer;
  /** The columns of a document that has this picture. */
  columns: Partial<StoredRow<'patient_documents'>>;
};

/** Draws a few made-up X-rays. They replace the pictures of all documents in a copy. */
export const drawPictures = async (signal: AbortSignal): Promise<Picture[]> => {
  const random = makeRandom(1);
  const large = makeRadiographs({ ...LARGE, shades: SHADES });
  const small = makeRadiographs({ ...SMALL, shades: SHADES });
  const pictures: Picture[] = [];
  while (pictures.length < PICTURES) {
    // Asks for one place more each time: 1 of the 28 for the first picture, 6 for the last. Both
    // sizes use the same places, so the thumbnail matches its picture.
    const filled = random.some([...Array(PLACES).keys()], 1 + pictures.length);
    const content = encodePng(LARGE, large.draw(filled));
    pictures.push({
      content,
      columns: {
        name: 'صورة شعاعية.png',
        mime_type: 'image/png',
        size_bytes: content.length,
        upload_status: 'succeeded',
        thumbnail_base64: encodePng(SMALL, small.draw(filled)).toString('base64'),
        thumbnail_mime_type: 'image/png',
        thumbnail_width: SMALL.width,
        thumbnail_height: SMALL.height,
        thumbnail_generation_status: 'succeeded',
      },
    });
    await rest(signal);
  }
  return pictures;
};
