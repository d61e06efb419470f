/*
 * Changes profiles in the browser and follows the picture from the file chooser through cropping
 * and saving to the server's rows and a colleague's screen. The first test does this with the
 * server stopped and then lets the changes arrive; the second goes through refusing, removing and
 * replacing a picture. Both compare what the page shows with what the server has stored, as either
 * can be ahead of the other.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { makePicture } from './support/makePicture.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const RED = [255, 0, 0] as const;

/** A red picture of 12 MB. */
const makeLargePicture = () => makePicture('photo.bmp', RED, 2500, 1600);

/**
 * Starts listening before the click, because the chooser's event would be missed if the wait began
 * afterwards. The promise is awaited only once the click is done.
 */
const pick = async (page: Page, file: { name: string; mimeType: string; buffer: Buffer }) => {
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('profile-image-picker-button').click();
  await (await chooser).setFiles(file);
};

/** How wide a picture's file is, and whether its middle is red. */
const look = (picture: Locator) =>
  picture.evaluate(async (image: HTMLImageElement) => {
    // Nothing can be drawn, and no natural width is known, before the image has been loaded and
    // decoded.
    await image.decode();
    const canvas = Object.assign(document.createElement('canvas'), { width: 1, height: 1 });
    const context = canvas.getContext('2d');
    // Copies the one pixel in the middle of the image onto a canvas of a single pixel.
    context?.drawImage(image, image.naturalWidth / 2, image.naturalHeight / 2, 1, 1, 0, 0, 1, 1);
    const [red = 0, green = 0, blue = 0] = context?.getImageData(0, 0, 1, 1).data ?? [];
    // Leaves room for the small shifts of colour that compression brings: 250, 5, 5 still counts
    // as red. Without pixel data the zeros above give false.
    return { width: image.naturalWidth, isRed: red > 240 && green < 15 && blue < 15 };
  });

it('keeps name, gender and face that were changed without a network, and brings them to colleagues later', async () => {
  const [samer, rana] = await Promise.all([clinic.signIn('doctor', DESKTOP), clinic.signIn('owner', DESKTOP)]);
  const { user_id } = clinic.memberOf('doctor');
  // The colleague's list is opened before the server stops and isn't loaded again, so the new name
  // and face must reach a page that is already open.
  await rana.goto('/settings/team/members');
  await rana.getByText('سامر عيد').waitFor();
  // The page is loaded afresh below while the server is down, which works only once the browser
  // has the application in its cache.
  await waitForAppCache(samer);
  await clinic.server.stop();

  await samer.goto('/settings/profile');
  await samer.getByTestId('profile-first-name').fill('سمر');
  await samer.getByTestId('profile-gender-female').click();
  await samer.getByRole('button', { name: 'اللقب: الدكتورة' }).waitFor();
  await pick(samer, makeLargePicture());
  await samer.getByTestId('square-done').click();
  await samer.getByTestId('profile-save').click();
  await samer.getByText('حُفظت التغييرات').waitFor();
  // Saved once more on the same page: the picture isn't new any more.
  await samer.getByTestId('profile-last-name').fill('العيد');
  await samer.getByTestId('profile-save').click();
  await samer.getByRole('link', { name: 'المظهر' }).click();
  await samer.getByText('اختاري مظهر التطبيق').waitFor();

  // Loads the page again, so name and face must come from what the device has stored and not from
  // the form's memory.
  await samer.goto('/settings/profile');
  await expect.poll(() => samer.getByTestId('profile-first-name').inputValue()).toBe('سمر');
  const face = samer.getByTestId('profile-image-picker').locator('img');
  // The picture was 2500 pixels wide when picked; what was saved is only 512.
  expect(await look(face)).toEqual({ width: 512, isRed: true });

  await clinic.server.restart();
  const row = rana.getByTestId(/^member-/).filter({ hasText: 'سمر العيد' });
  await row.waitFor();
  // The name can arrive before the picture does, so the face is polled separately.
  await expect.poll(async () => (await look(row.locator('img').last())).isRed).toBe(true);
  const { rows } = clinic.server.services;
  // Goes from the user to the profile and from there to its file; a profile without a picture
  // gives no file, and the checks below fail.
  const file = rows.read('files', rows.find('user_profiles', { user_id })[0]?.avatar_file_id ?? '');
  expect(file?.upload_status).toBe('succeeded');
  expect(file?.size_bytes).toBeLessThan(100_000);
  // A second upload by the later save, which changed only the last name, would raise this number.
  expect(rows.find('files', { owner_user_id: user_id })).toHaveLength(2);
  expect(clinic.faults).toEqual([]);
});

it('refuses a file that is no picture, in words, and keeps the former picture until it is removed', async () => {
  const page = await clinic.signIn('assistant', PHONE);
  await page.goto('/settings/profile');
  const face = page.getByTestId('profile-image-picker').locator('img');
  await face.waitFor({ state: 'attached' });
  const address = await face.getAttribute('src');
  // Name and type both claim a JPEG, so only trying to read the contents can show that it isn't
  // one.
  await pick(page, { name: 'face.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('Not a picture') });
  await page.getByRole('alert').filter({ hasText: 'تعذّر عرض هذا الملف كصورة' }).waitFor();
  expect(await face.getAttribute('src')).toBe(address);

  await page.getByTestId('profile-image-picker-remove').click();
  await page.getByTestId('profile-save').click();
  const { user_id } = clinic.memberOf('assistant');
  const readProfile = () => clinic.server.services.rows.find('user_profiles', { user_id })[0];
  // Polled until the server has the removal. A missing profile would give undefined, which
  // toBeNull doesn't accept.
  await expect.poll(() => readProfile()?.avatar_file_id).toBeNull();
  expect(await face.count()).toBe(0);

  // One that was picked and given up leaves nothing to ask about either.
  await page.reload();
  await pick(page, makeLargePicture());
  await page.getByTestId('square-done').click();
  await page.getByTestId('profile-image-picker-remove').click();
  await page.getByRole('button', { name: 'رجوع' }).click();
  // The form goes away without any question being answered, which shows that it no longer counts
  // as changed.
  await page.getByTestId('profile-save').waitFor({ state: 'detached' });
  await page.goto('/settings/profile');

  // A new one is removed while it is still being saved.
  await pick(page, makeLargePicture());
  await page.getByTestId('square-done').click();
  await page.getByTestId('profile-save').click();
  await page.getByTestId('profile-image-picker-remove').click();
  // The first save must bring its picture to the server although it was removed from the form in
  // the meantime; the second save below then clears it.
  await expect.poll(() => readProfile()?.avatar_file_id).toBeTruthy();
  // The row can be at the server before the form has done all that follows.
  await page.locator('[data-testid=profile-save][aria-busy=false]').click();
  await expect.poll(() => readProfile()?.avatar_file_id).toBeNull();
  expect(await face.count()).toBe(0);

  // Nothing is left to ask about, or to wait for, once a new one is saved.
  await pick(page, makeLargePicture());
  await page.getByTestId('square-done').click();
  await page.getByTestId('profile-save').click();
  // Goes back right after pressing save, without waiting; the form must still close by itself and
  // the picture must still reach the server.
  await page.getByRole('button', { name: 'رجوع' }).click();
  await page.getByTestId('profile-save').waitFor({ state: 'detached' });
  await expect.poll(() => readProfile()?.avatar_file_id).toBeTruthy();
  expect(clinic.faults).toEqual([]);
});
