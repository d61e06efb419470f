import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic';
import { fingerOn, touchesOn } from './support/fingerOn';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic?.close());

/** Opens a photo of the demonstration's series in the viewer, and gives its id. */
const openPhoto = async (page: Page, name: string) => {
  const { rows } = clinic.server.services;
  const photo = rows.find('patient_documents', { name: `${name}.jpg` })[0];
  await page.goto(`/patients/${photo?.patient_profile_id}/documents`);
  await page.getByTestId(`explorer-item-${photo?.id}`).getByRole('button').first().click();
  await waitForName(page, name);
  return photo?.id ?? '';
};
const waitForName = (page: Page, name: string) =>
  page.getByTestId('viewer-toolbar').getByText(name, { exact: true }).waitFor();
/** The width of the picture in front, as a share of the window. */
const zoomOf = (page: Page) =>
  page.getByTestId('documents-gallery').evaluate((gallery) => {
    const places = [...gallery.querySelectorAll('img')].map((picture) => picture.getBoundingClientRect());
    const inFront = places.find(
      ({ width, left, right }) => width > 100 && left < innerWidth / 2 && right > innerWidth / 2,
    );
    return (inFront?.width ?? 0) / innerWidth;
  });

/**
 * Waits until the photo in front has come to rest. Before it is there, a small picture takes its place, which can't be
 * enlarged.
 */
const waitUntilWhole = (page: Page) =>
  page.waitForFunction(() =>
    [...document.querySelectorAll('img')].some((picture) => {
      const { left, right } = picture.getBoundingClientRect();
      const isInFront = Math.abs(left + right - innerWidth) < 1;
      return isInFront && picture.complete && picture.src.startsWith('blob:');
    }),
  );

it('leafs through photos with a finger, enlarges one, and goes on when a colleague deletes it', async () => {
  const page = await clinic.signIn('doctor', PHONE);
  const id = await openPhoto(page, 'إطباق أمامي');
  const finger = await fingerOn(page);
  const touch = await touchesOn(page);
  const middle = { x: 195, y: 420 };

  await waitUntilWhole(page);
  await finger(middle, 25, 0);
  await waitForName(page, 'إطباق أمامي مفتوح');
  await waitUntilWhole(page);
  await finger(middle, -25, 0);
  await waitForName(page, 'إطباق أمامي');

  await waitUntilWhole(page);
  await touch('touchStart', { x: 150, y: 420 }, { x: 240, y: 420 });
  for (let step = 1; step <= 9; step++)
    await touch('touchMove', { x: 150 - 5 * step, y: 420 }, { x: 240 + 5 * step, y: 420 });
  await touch('touchEnd');
  await expect.poll(() => zoomOf(page)).toBeCloseTo(2, 1);
  // Now a finger moves the enlarged photo instead of turning to the next one.
  await finger(middle, 15, 0);
  await waitForName(page, 'إطباق أمامي');

  clinic.write('patient_documents', id, null);
  await page.getByText('حُذف الملف الذي كان معروضًا.').waitFor();
  await waitForName(page, 'إطباق أمامي مفتوح');
  await page.getByTestId('viewer-close').click();
  await page.getByTestId('documents-gallery').waitFor({ state: 'detached' });
  await expect.poll(() => page.url()).not.toContain('documentId');
  expect(clinic.faults).toEqual([]);
});

it('can be used by keyboard alone, and keeps its keys from the documents beneath', async () => {
  const page = await clinic.signIn('owner', DESKTOP);
  const id = await openPhoto(page, 'القواطع');
  await page.keyboard.press('ArrowLeft');
  await waitForName(page, 'الناب الأيمن');
  await expect.poll(() => page.url()).not.toContain(id);
  await page.keyboard.press('Delete');
  const enlarge = async () => {
    await page.keyboard.press('+');
    return zoomOf(page);
  };
  // There is nothing to enlarge until the photo itself has come.
  await expect.poll(enlarge).toBeGreaterThan(1);
  await page.keyboard.press('ArrowLeft');
  await waitForName(page, 'الناب الأيمن');
  expect(await page.getByRole('dialog').count()).toBe(1);
  await page.keyboard.press('Escape');
  await page.getByTestId('documents-gallery').waitFor({ state: 'detached' });
  const focused = page.getByTestId(`explorer-item-${id}`).locator(':focus');
  await expect.poll(() => focused.count()).toBe(1);
});

/** Adds an X-ray whose columns are black and white in turn, as a colleague's device has sent it. */
const addStripes = async (width: number, height: number) => {
  const { rows, objects } = clinic.server.services;
  const [photo] = rows.find('patient_documents', { name: 'القواطع.jpg' });
  const file = rows.read('files', String(photo?.file_id));
  if (!photo || !file) throw new Error('The demonstration has no photos');
  const pixels = Buffer.alloc(width * height, Buffer.from([0, 255]));
  const picture = await sharp(pixels, { raw: { width, height, channels: 1 } })
    .png()
    .toBuffer();
  const id = randomUUID();
  const sent = {
    ...file,
    id,
    mime_type: 'image/png',
    size_bytes: picture.length,
    storage_path: String(file.storage_path).replace(file.id, id),
  };
  await objects.put(sent, picture, 'image/png');
  clinic.write('files', id, sent);
  const document = { ...photo, name: 'بانوراما.png', mime_type: 'image/png', file_id: id, size_bytes: picture.length };
  return `/patients/${photo.patient_profile_id}/documents?documentId=${clinic.add('patient_documents', document)}`;
};

/** How many columns of the X-ray can be told from their neighbours, in a hundred pixels from the window's middle. */
const columnsSeenOn = async (page: Page) => {
  const { width = 0, height = 0 } = page.viewportSize() ?? {};
  const strip = await page.screenshot({ clip: { x: width / 2, y: height / 2, width: 100, height: 1 } });
  const row = await sharp(strip).greyscale().raw().toBuffer();
  const clear = [...row].filter((light) => light < 80 || light > 175).map((light) => light > 127);
  return clear.filter((isWhite, at) => isWhite !== clear[at - 1]).length;
};

it.each([
  ['a computer', DESKTOP],
  ['a phone', { ...PHONE, deviceScaleFactor: 3 }],
])('shows each pixel of a colleague’s X-ray that is enlarged on %s', async (_, device) => {
  const columns = 2976;
  const address = await addStripes(columns, 1536);
  const page = await clinic.signIn('doctor', device);
  await page.goto(address);
  await waitUntilWhole(page);
  // Not earlier: one request can ask for this copy and for the doctor's own picture.
  let letThrough = () => {};
  const isLetThrough = new Promise<void>((resolve) => (letThrough = resolve));
  await page.route(/downloads\.sign/, async (route) => {
    await isLetThrough;
    await route.continue();
  });
  // A press during the glide of the one before enlarges by less.
  const enlarge = async () => {
    await page.getByTestId('viewer-zoom-in').click();
    return zoomOf(page);
  };
  await expect.poll(enlarge).toBeCloseTo(8, 1);
  await page.getByText('صورة مصغّرة، والصورة الكاملة في الطريق').waitFor();
  expect(await columnsSeenOn(page)).toBeLessThan(3);

  letThrough();
  const inView = (100 * columns) / (8 * device.viewport.width);
  await expect.poll(() => columnsSeenOn(page)).toBeGreaterThan(inView - 2);
  expect(await zoomOf(page)).toBeCloseTo(8, 1);
  await expect.poll(() => page.getByText('صورة مصغّرة').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});
