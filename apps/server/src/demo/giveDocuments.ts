import { readFile } from 'node:fs/promises';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChange, applyChanges } from '../sync/applyChange.ts';
import { documentRows, findFilled, tabletOf } from './documents.ts';
import { drawMouth, type MouthView } from './drawMouth.ts';
import { makeRadiographs } from './drawRadiograph.ts';
import { shapeJaw } from './shapeJaw.ts';

const MINUTE_MS = 60_000;
const DAY_MS = 1440 * MINUTE_MS;
/** Drawing takes the processor, storing them the disk or the network. */
const AT_ONCE = 6;

const RADIOGRAPH = { width: 1100, height: 550, shades: 255 };

const paper = (name: string) => readFile(new URL(`./files/${name}`, import.meta.url));

const photograph = async (view: MouthView) => {
  const { default: sharp } = await import('sharp');
  return sharp(Buffer.from(drawMouth(view)), { density: 72 * 3 })
    .jpeg({ quality: 80 })
    .toBuffer();
};

const makeRadiographer = () => {
  const radiographs = makeRadiographs(RADIOGRAPH);
  return async (filled: readonly number[]) => {
    const { default: sharp } = await import('sharp');
    const { width, height } = RADIOGRAPH;
    const drawing = sharp(radiographs.draw(filled), { raw: { width, height, channels: 1 } });
    return drawing.blur(2).toColourspace('b-w').png().toBuffer();
  };
};
type Radiograph = ReturnType<typeof makeRadiographer>;

const readPixels = async (image: string) => {
  const { default: sharp } = await import('sharp');
  return sharp(Buffer.from(image, 'base64')).extractChannel(0).raw().toBuffer();
};

/** As lists show it. */
const shrink = async (picture: Buffer) => {
  const { default: sharp } = await import('sharp');
  const { data, info } = await sharp(picture)
    .resize({ width: 220 })
    .webp({ quality: 60 })
    .toBuffer({ resolveWithObject: true });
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
const SERIES: readonly (readonly [string, MouthView])[] = [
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

type Item = {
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

const itemsOf = (radiograph: Radiograph): Item[] => {
  const photo = (name: string, view: MouthView) => ({ name: `${name}.jpg`, type: JPEG, make: () => photograph(view) });
  const model = (name: string, jaw: 'upper' | 'lower') => ({
    name: `${name}.stl`,
    type: STL,
    make: async () => shapeJaw(jaw),
  });
  return [
    { ...photo('قبل التحضير', { colour: 'yellow' }), treatment: 0 },
    { name: 'صورة بانوراما.png', type: 'image/png', make: () => radiograph([2, 9, 16, 25]), treatment: 0 },
    { ...model('طبعة الفك العلوي', 'upper'), treatment: 0 },
    { ...model('طبعة الفك السفلي', 'lower'), treatment: 0 },
    { ...photo('بعد التحضير', { zoom: 1.5 }), treatment: 0, elsewhere: 'processing' },
    ...SERIES.map(([name, view], place) => ({ ...photo(name, view), treatment: 1, place })),
    { ...photo('قبل المعالجة', { colour: 'yellow', missing: [2] }), treatment: 2 },
    { ...photo('بعد المعالجة', { colour: 'bright' }), treatment: 2 },
    { name: 'رسالة إحالة.docx', type: DOCX, make: () => paper('referral.docx'), daysAgo: 20 },
    { name: 'موافقة خطّية.pdf', type: PDF, make: () => paper('consent.pdf'), daysAgo: 45 },
    { name: 'تحاليل الدم.pdf', type: PDF, make: () => paper('lab-report.pdf'), daysAgo: 19, elsewhere: 'failed' },
  ];
};

/** Calls `work` for each, some at a time. */
const forEach = async <T>(items: readonly T[], work: (item: T) => Promise<void>) => {
  const left = items.values();
  const go = async () => {
    for (const item of left) await work(item);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, go));
};

type Recipients = {
  clinics: readonly string[];
  /** Gets documents of every kind. */
  patient: string;
};

/** Brings the files that wait on the clinics' tablets, with new ones for one patient: once for each database. */
export const giveDocuments = async (services: Services, { clinics, patient }: Recipients, now: Date): Promise<void> => {
  const { objects, rows, store } = services;
  if (store.remember('demo_documents', () => 'none') === 'given') return;
  const radiograph = makeRadiographer();

  const bring = async (clinicId: string) => {
    const session = { upload_initiated_by_session_id: tabletOf(clinicId), upload_status: 'queued' } as const;
    await forEach(rows.find('files', session), async (file) => {
      const findDocument = () => rows.find('patient_documents', { file_id: file.id })[0];
      const thumbnail = findDocument()?.thumbnail_base64;
      const content = thumbnail
        ? await radiograph(findFilled(await readPixels(thumbnail)))
        : await paper('lab-report.pdf');
      await objects.put(file, content, file.mime_type ?? '');
      const document = findDocument();
      if (!document) return;
      // Nobody has changed it just now.
      const row = { ...document, size_bytes: content.length, updated_at: document.created_at };
      applyChange(services, null, { table: 'patient_documents', id: document.id, row });
    });
  };

  const add = async () => {
    const owner = rows.read('patient_profiles', patient);
    if (!owner?.organization_id) return;
    const clinicId = owner.organization_id;
    const begun = rows
      .find('treatments', { patient_profile_id: patient })
      .flatMap(({ id, starts_at }) => (starts_at && starts_at <= now.toISOString() ? { id, starts_at } : []))
      .sort((a, b) => b.starts_at.localeCompare(a.starts_at));

    await forEach([...itemsOf(radiograph).entries()], async ([index, item]) => {
      const { name, type, make, place, elsewhere, ...about } = item;
      const treatment = about.treatment === undefined ? undefined : begun[about.treatment];
      const start = treatment ? Date.parse(treatment.starts_at) : now.getTime() - (about.daysAgo ?? 0) * DAY_MS;
      const added = start + (place === undefined ? 10 + index : 10) * MINUTE_MS;
      const at = (time: number) => new Date(Math.min(time, now.getTime())).toISOString();
      const content = await make();
      const isPicture = type.startsWith('image/');
      const { file, document } = documentRows(
        clinicId,
        stableId('demo-given-file', patient, name),
        {
          mime_type: type,
          size_bytes: content.length,
          // As the application dates a run: the first is the newest.
          created_at: at(added - (place ?? 0)),
          upload_status: elsewhere ?? 'succeeded',
          ...(elsewhere === 'failed' && { upload_error: 'no answer', num_retries: 8 }),
        },
        {
          patient_profile_id: patient,
          treatment_id: treatment?.id ?? null,
          name,
          thumbnail_generation_status: isPicture ? 'succeeded' : 'failed',
          taken_at: isPicture ? at(added - (SERIES.length - (place ?? 0)) * (MINUTE_MS / 3)) : null,
          ...(isPicture && (await shrink(content))),
        },
      );
      if (!elsewhere) await objects.put(file, content, type);
      applyChanges(services, null, [
        { table: 'files', id: file.id, row: file },
        { table: 'patient_documents', id: stableId('demo-given-document', patient, name), row: document },
      ]);
    });
  };

  try {
    for (const clinicId of clinics) await bring(clinicId);
    await add();
    store.transaction(() => store.replace('demo_documents', 'given'));
  } catch (error) {
    // A bucket that can't be reached must not keep the clinic closed; the next start tries again.
    reportFailure('Storing the documents of the demonstration', error);
  }
};
