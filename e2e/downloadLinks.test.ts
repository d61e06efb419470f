/*
 * Follows an invitation from the owner's phone to a colleague's: the QR code is read off the first
 * screen, and a second device opens the address found in it. What is expected is built from the
 * address of the running clinic, so a link with a fixed address would fail.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { readQrCode } from './support/readQrCode.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('leads a colleague by a QR code to the application, at the address where it really is', async () => {
  const rana = await clinic.signIn('owner', { ...PHONE, colorScheme: 'dark' });
  const [invite] = clinic.server.services.rows.find('user_organization_invites', { invited_name: 'لمى قبّاني' });
  await rana.goto(`/settings/team/invites/${invite?.id}`);
  await rana.getByTestId('invitee-presence-nearby-mobile').click();
  await rana.getByTestId('share-next').click();
  const scanned = await readQrCode(rana.getByTestId('install-qr'));
  expect(scanned).toBe(`${clinic.url}/website#download`);
  await rana.getByTestId('install-cant-scan').click();
  expect(await rana.getByTestId('install-address').innerText()).toBe(new URL(clinic.url).host);

  const lama = await clinic.openDevice(PHONE);
  await lama.goto(scanned);
  await lama.getByRole('link', { name: 'فتح التطبيق' }).click();
  await lama.getByTestId('welcome-sign-up').click();
  // The wait starts together with the click, as the new page could open before a later wait began.
  const [terms] = await Promise.all([
    lama.context().waitForEvent('page'),
    lama.getByRole('link', { name: 'شروط الخدمة' }).click(),
  ]);
  await terms.getByRole('heading', { name: 'شروط الخدمة' }).waitFor();
  expect(terms.url()).toBe(`${clinic.url}/website/terms`);
  expect(clinic.faults).toEqual([]);
});
