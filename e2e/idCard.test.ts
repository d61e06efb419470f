/*
 * Holds barcodes in front of a fake camera and follows them through the scanner into a patient's
 * stored row. A parcel's code comes first and has to be refused; the scanner then stays open for
 * the identity card.
 */
import { afterAll, beforeAll, expect } from 'vitest';
import { decodeCp1256 } from '../apps/clinic/src/utils/decodeCp1256.ts';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { makeFakeCamera } from './support/fakeCamera.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';

/**
 * Decodes all 256 byte values in order, so a letter's position in this string is its byte. The
 * encoder below looks letters up in it, and therefore suits only text that the code page contains.
 */
const letters = decodeCp1256(Uint8Array.from({ length: 256 }, (_, byte) => byte));
const encodeCp1256 = (text: string) => Uint8Array.from(text, (letter) => letters.indexOf(letter));

let clinic: Clinic;
const camera = makeFakeCamera();
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(async () => {
  await clinic.close();
  camera.remove();
});

onlyInChromium('fills a new patient’s form from an identity card, but from no other code', async () => {
  await camera.showPdf417(encodeCp1256('طرد بريدي 4711'));
  const computer = await clinic.signIn('receptionist', { ...DESKTOP, permissions: ['camera'], args: camera.args });
  await computer.getByTestId('add-patient-button').click();
  await computer.getByTestId('patient-scan-id').click();
  await computer.getByText('هذا ليس باركود بطاقة هوية سورية').waitFor();

  // Bytes as a card has them after its text, which aren't letters to be read: 1, 38, 75 and so on,
  // wrapping at 256.
  const machinePart = Uint8Array.from({ length: 200 }, (_, index) => (index * 37 + 1) % 256);
  // Fields end with #. The date has the day first, so 5-3-1990 must be stored as 1990-03-05, and
  // the place before it becomes the address.
  const text = encodeCp1256('سلمى نور#الخطيب#أحمد#هدى#ريف دمشق 5-3-1990#01234567890#');
  await camera.showPdf417(Uint8Array.of(...text, ...machinePart));
  await computer.getByTestId('id-card-layer').waitFor({ state: 'hidden' });
  await computer.getByTestId('form-save').click();
  await computer.getByTestId('patient-form').waitFor({ state: 'hidden' });
  await expect
    .poll(() => clinic.server.services.rows.find('patient_profiles', { last_name: 'الخطيب', first_name: 'سلمى نور' }))
    .toMatchObject([{ date_of_birth: '1990-03-05', address: 'ريف دمشق' }]);
  expect(clinic.faults).toEqual([]);
});
