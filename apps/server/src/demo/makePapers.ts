/*
 * Makes the files behind the demonstration's documents: drawn radiographs and photos, shaped jaw
 * models and a few sample files from disk. listPapers describes them, and the bytes are made when
 * make is called. enlargeRadiograph goes the other way round: it reads from a small picture which
 * teeth are filled and draws the same ones at full size. makeThumbnail turns any picture into the
 * columns that a list needs.
 */
import { readFile } from 'node:fs/promises';
import sharp from 'sharp';
import { findFilled } from '../sampleClinics/documents.ts';
import { makeRadiographs } from '../sampleClinics/drawRadiograph.ts';
import { drawMouth, type MouthView } from './drawMouth.ts';
import { shapeJaw } from './shapeJaw.ts';

const RADIOGRAPH = { width: 1100, height: 550 };
/**
 * Shared by all radiographs and made once, when the module is loaded. Its size must be the one
 * that sharp is told below, since raw pixels carry no size of their own.
 */
const radiographs = makeRadiographs({ ...RADIOGRAPH, shades: 255 });

/**
 * The drawing has one byte for each pixel, hence one channel. The b-w colour space keeps the PNG
 * grey instead of turning it into RGB.
 */
const takeRadiograph = (filled: readonly number[]) =>
  sharp(radiographs.draw(filled), { raw: { ...RADIOGRAPH, channels: 1 } })
    .blur(2)
    .toColourspace('b-w')
    .png()
    .toBuffer();

/** The X-ray that a thumbnail shows. */
export const enlargeRadiograph = async (thumbnail: string): Promise<Buffer> =>
  takeRadiograph(findFilled(await sharp(Buffer.from(thumbnail, 'base64')).extractChannel(0).raw().toBuffer()));

/**
 * The drawing is a vector picture. A density of 216 instead of sharp's usual 72 renders it three
 * times as wide and high, so it is sharp before it becomes a JPEG.
 */
const photograph = (view: MouthView) =>
  sharp(Buffer.from(drawMouth(view)), { density: 72 * 3 })
    .jpeg({ quality: 80 })
    .toBuffer();

/**
 * Resolved from this module, so it doesn't matter from which directory the server was started.
 */
const readSample = (name: string) => readFile(new URL(`./files/${name}`, import.meta.url));
export const readLabReport = (): Promise<Buffer> => readSample('lab-report.pdf');

/** A picture as lists show it. */
export const makeThumbnail = async (picture: Buffer) => {
  // The height follows from the proportions: a radiograph of 1100 by 550 becomes 220 by 110. The
  // size is then read from the result and not calculated.
  const small = sharp(picture).resize({ width: 220 }).webp({ quality: 60 });
  const { data, info } = await small.toBuffer({ resolveWithObject: true });
  return {
    thumbnail_base64: data.toString('base64'),
    thumbnail_mime_type: 'image/webp',
    thumbnail_width: info.width,
    thumbnail_height: info.height,
  };
};

const JPEG = 'image/jpeg';
const PDF = 'application/pdf';
const STL = 'model/stl';
const DOCX = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

/** Views of a mouth before braces, in the order in which they are taken. */
export const SERIES: readonly (readonly [string, MouthView])[] = [
  ['إطباق أمامي', {}],
  ['إطباق أمامي مفتوح', { open: 30 }],
  ['إطباق جانبي أيمن', { from: -50 }],
  ['إطباق جانبي أيمن مفتوح', { from: -50, open: 30 }],
  ['إطباق جانبي أيسر', { from: 50 }],
  ['إطباق جانبي أيسر مفتوح', { from: 50, open: 30 }],
  ['القواطع', { zoom: 2.2 }],
  ['الناب الأيمن', { from: -35, zoom: 2.2 }],
  ['الناب الأيسر', { from: 35, zoom: 2.2 }],
  ['القواطع مع فتح الفم', { open: 20, zoom: 1.7 }],
  ['الفك العلوي', { jaw: 'upper' }],
  ['الفك السفلي', { jaw: 'lower' }],
];

/**
 * Either treatment or daysAgo places a paper in time: the listed ones have one or the other.
 */
export type Paper = {
  name: string;
  type: string;
  make: () => Promise<Buffer>;
  /** One of the patient's treatments, the latest first; none for what belongs to the whole patient. */
  treatment?: number;
  daysAgo?: number;
  /** Its place in a run of photos. */
  place?: number;
  /** Its bytes are still on another device. */
  elsewhere?: 'processing' | 'failed';
};

/** Documents of every kind, as they gather over the years. */
export const listPapers = (): Paper[] => {
  // Draws nothing yet; the picture is made anew at each call of make.
  const photo = (name: string, view: MouthView) => ({ name: `${name}.jpg`, type: JPEG, make: () => photograph(view) });
  const model = (name: string, jaw: 'upper' | 'lower') => ({
    name: `${name}.stl`,
    type: STL,
    // Async so that it returns a promise like the other kinds, and an error in shaping becomes a
    // rejection.
    make: async () => shapeJaw(jaw),
  });
  // Treatments 0, 1 and 2 are the three latest. The series belongs to treatment 1, and its places
  // count from 0 to 11 in the order of SERIES.
  return [
    { ...photo('قبل التحضير', { colour: 'yellow' }), treatment: 0 },
    { name: 'صورة بانوراما.png', type: 'image/png', make: () => takeRadiograph([2, 9, 16, 25]), treatment: 0 },
    { ...model('طبعة الفك العلوي', 'upper'), treatment: 0 },
    { ...model('طبعة الفك السفلي', 'lower'), treatment: 0 },
    { ...photo('بعد التحضير', { zoom: 1.5 }), treatment: 0, elsewhere: 'processing' },
    ...SERIES.map(([name, view], place) => ({ ...photo(name, view), treatment: 1, place })),
    { ...photo('قبل المعالجة', { colour: 'yellow', missing: [2] }), treatment: 2 },
    { ...photo('بعد المعالجة', { colour: 'bright' }), treatment: 2 },
    { name: 'رسالة إحالة.docx', type: DOCX, make: () => readSample('referral.docx'), daysAgo: 20 },
    { name: 'موافقة خطّية.pdf', type: PDF, make: () => readSample('consent.pdf'), daysAgo: 45 },
    { name: 'تحاليل الدم.pdf', type: PDF, make: readLabReport, daysAgo: 19, elsewhere: 'failed' },
  ];
};
