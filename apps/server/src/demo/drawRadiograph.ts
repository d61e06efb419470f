import { crc32, deflateSync } from 'node:zlib';
import type { Random } from './random.ts';

const chunk = (type: string, data: Buffer): Buffer => {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
};

const encodePng = (width: number, height: number, grey: (x: number, y: number) => number): Buffer => {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits, grey.
  header.set([8, 0, 0, 0, 0], 8);
  const lines = Buffer.alloc((width + 1) * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) lines[y * (width + 1) + x + 1] = grey(x, y);
  }
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  const image = chunk('IDAT', deflateSync(lines, { level: 9 }));
  return Buffer.concat([signature, chunk('IHDR', header), image, chunk('IEND', Buffer.alloc(0))]);
};

const TEETH_IN_A_ROW = 14;
/** Fewer shades make a much smaller file. */
const SHADES = 24;

/**
 * A made-up panoramic X-ray of both jaws as a PNG file. `filled` are the places of teeth with a filling, which is
 * brighter than the tooth. With grain it is as large as a photo of that size.
 */
export const drawRadiograph = (width: number, height: number, filled: readonly number[], grain?: Random): Buffer =>
  encodePng(width, height, (x, y) => {
    const across = (x / width) * 2 - 1;
    const down = (y / height) * 2 - 1;
    // Both rows of teeth smile.
    const fromBite = down + 0.22 * across * across - 0.02;
    const isUpper = fromBite < 0;
    const depth = Math.abs(fromBite);
    const place = ((across / 0.84 + 1) / 2) * TEETH_IN_A_ROW;
    const fromMiddle = Math.abs((place % 1) - 0.5) * 2;
    const bone = 0.3 * Math.exp(-((depth - 0.45) ** 2) / 0.09) * Math.exp(-(across ** 4));
    const width_ = 0.9 - depth * 0.95;
    const isTooth = Math.abs(across) < 0.84 && depth > 0.03 && depth < 0.62 && fromMiddle < width_;
    const crown = depth < 0.26 ? 0.68 : 0.5;
    const isFilled = filled.includes(Math.floor(place) + (isUpper ? 0 : TEETH_IN_A_ROW)) && depth < 0.18;
    const light = isTooth ? (isFilled && fromMiddle < 0.55 ? 1 : crown - fromMiddle * 0.12) : 0.06 + bone;
    const shade = Math.round(light * SHADES) + (grain?.chance(0.2) ? 1 : 0);
    return Math.min(255, Math.round((shade / SHADES) * 255));
  });
