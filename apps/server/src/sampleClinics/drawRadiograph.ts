import { crc32, deflateSync } from 'node:zlib';
import type { Random } from './random.ts';

const chunk = (type: string, data: Buffer): Buffer => {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
};

type Size = { width: number; height: number };

/** A grey picture as a PNG file. */
export const encodePng = ({ width, height }: Size, pixels: Uint8Array): Buffer => {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits, grey.
  header.set([8, 0, 0, 0, 0], 8);
  const lines = Buffer.alloc((width + 1) * height);
  for (let y = 0; y < height; y++) lines.set(pixels.subarray(y * width, (y + 1) * width), y * (width + 1) + 1);
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  const image = chunk('IDAT', deflateSync(lines, { level: 9 }));
  return Buffer.concat([signature, chunk('IHDR', header), image, chunk('IEND', Buffer.alloc(0))]);
};

const TEETH_IN_A_ROW = 14;
/** No tooth has this place. */
const NONE = 2 * TEETH_IN_A_ROW;

/** Draws made-up panoramic X-rays of both jaws, all of one size. Fewer shades make a much smaller file. */
export const makeRadiographs = ({ width, height, shades }: Size & { shades: number }) => {
  const light = new Uint8Array(width * height);
  /** Where a filling would be: the place of its tooth. */
  const fillings = new Uint8Array(width * height).fill(NONE);
  for (let pixel = 0; pixel < light.length; pixel++) {
    const across = ((pixel % width) / width) * 2 - 1;
    const down = (Math.floor(pixel / width) / height) * 2 - 1;
    // Both rows of teeth smile.
    const fromBite = down + 0.22 * across * across - 0.02;
    const depth = Math.abs(fromBite);
    const place = ((across / 0.84 + 1) / 2) * TEETH_IN_A_ROW;
    const fromMiddle = Math.abs((place % 1) - 0.5) * 2;
    const bone = 0.3 * Math.exp(-((depth - 0.45) ** 2) / 0.09) * Math.exp(-(across ** 4));
    const isTooth = Math.abs(across) < 0.84 && depth > 0.03 && depth < 0.62 && fromMiddle < 0.9 - depth * 0.95;
    const crown = depth < 0.26 ? 0.68 : 0.5;
    light[pixel] = Math.round((isTooth ? crown - fromMiddle * 0.12 : 0.06 + bone) * shades);
    if (isTooth && depth < 0.18 && fromMiddle < 0.55) {
      fillings[pixel] = Math.floor(place) + (fromBite < 0 ? 0 : TEETH_IN_A_ROW);
    }
  }

  return {
    /** One byte a pixel. `filled` are the places of teeth with a filling. With grain it is as large as a photo. */
    draw: (filled: readonly number[], grain?: Random): Uint8Array => {
      const isFilled = Array.from({ length: NONE + 1 }, (_, place) => filled.includes(place));
      return light.map((usual, pixel) => {
        const shade = (isFilled[fillings[pixel] as number] ? shades : usual) + (grain?.chance(0.2) ? 1 : 0);
        return Math.min(255, Math.round((shade / shades) * 255));
      });
    },
    /** The places that are filled in a drawing. */
    findFilled: (pixels: Uint8Array): number[] => [
      ...new Set(fillings.filter((place, pixel) => place !== NONE && pixels[pixel] === 255)),
    ],
  };
};
