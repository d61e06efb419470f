/**
 * A picture is made in these sizes only, the next wider of them: whoever may see it could otherwise fill the disk, one
 * pixel at a time.
 */
const WIDTHS = [32, 48, 64, 96, 128, 192, 256, 384, 512, 768, 1080, 1440, 1920, 2560];
const QUALITIES = [50, 65, 80];

/** Against decompression bombs: a drawing of 40,000 × 40,000 pixels fits into a few kB. */
const MAX_PIXELS = 120_000_000;

export type RenditionSize = { width: number; quality: number };

const next = (steps: readonly number[], wanted: number) =>
  steps.find((step) => step >= wanted) ?? (steps.at(-1) as number);

const toSize = ({ width, quality }: RenditionSize): RenditionSize => ({
  width: next(WIDTHS, width),
  quality: next(QUALITIES, quality),
});

/** The key of a rendition, which begins with that of its picture. */
export const renditionKey = (key: string, wanted: RenditionSize): string => {
  const { width, quality } = toSize(wanted);
  return `${key}.${width}-${quality}`;
};

/** Looks at the first bytes. A drawing (SVG) is refused: it can refer to other files, which the server would read. */
const isBitmap = (content: Buffer) =>
  /^(\xff\xd8\xff|\x89PNG|GIF8|RIFF.{4}WEBP|.{4}ftyp|II\*\0|MM\0\*)/s.test(content.toString('latin1', 0, 12));

/** The picture as WebP, never wider than it was; undefined when it can't be read. */
export const makeRendition = async (content: Buffer, wanted: RenditionSize): Promise<Buffer | undefined> => {
  if (!isBitmap(content)) return undefined;
  const { default: sharp } = await import('sharp');
  const { width, quality } = toSize(wanted);
  // `failOn: 'error'` accepts photos with the small mistakes that many phones write, and of which libraries only warn.
  return sharp(content, { limitInputPixels: MAX_PIXELS, autoOrient: true, failOn: 'error' })
    .resize({ width, withoutEnlargement: true })
    .webp({ quality })
    .toBuffer()
    .catch(() => undefined);
};
