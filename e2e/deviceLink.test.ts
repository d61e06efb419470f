/*
 * Links devices to an account by QR code in both directions: a signed-in computer first invites a
 * phone, then that phone admits a signed-out computer. One clinic and one fake camera serve both
 * tests, and the camera is shown whichever code was just read from the computer's screen. The
 * order of the tests matters, because the second one goes on with the phone page that the first
 * one has signed in.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import { ANDROID_PHONE } from './support/androidPhone.ts';
import { type Clinic, openClinic } from './support/clinic.ts';
import { makeFakeCamera } from './support/fakeCamera.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';
import { readQrCode } from './support/readQrCode.ts';

let clinic: Clinic;
let phone: Page;
const camera = makeFakeCamera();
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(async () => {
  await clinic.close();
  camera.remove();
});

onlyInChromium('signs a phone in by the code of a computer, and by the number that both show', async () => {
  const computer = await clinic.signIn('owner');
  await computer.goto('/settings/linked-devices');
  await computer.getByTestId('linked-devices-invite').click();
  camera.show(await readQrCode(computer.getByTestId('device-link-invite-qr')));

  phone = await clinic.openDevice({ ...ANDROID_PHONE, permissions: ['camera'], args: camera.args });
  await phone.goto('/auth/sign-in');
  await phone.getByTestId('qr-sign-in-button').click();
  const number = await phone.getByTestId('device-link-match-code').textContent();
  // The number is read on the phone and pressed on the computer, so the click finds a button only
  // if the computer offers that very number.
  await computer.getByRole('button', { name: number ?? '', exact: true }).click();
  await computer.getByTestId('device-link-success').waitFor();
  await phone.getByTestId('profile-button').waitFor();
});

onlyInChromium('signs a computer in by the camera of a phone', async () => {
  const computer = await clinic.openDevice();
  await computer.goto('/auth/sign-in');
  await computer.getByTestId('qr-sign-in-button').click();
  await computer.getByTestId('device-link-reveal-action').click();
  camera.show(await readQrCode(computer.getByTestId('device-link-qr')));

  // `phone` still holds the session from the test above; run alone, this test would find it
  // undefined.
  await phone.goto('/settings/linked-devices');
  await phone.getByTestId('linked-devices-scan').click();
  await phone.getByTestId('device-link-approve').click();
  await phone.getByTestId('device-link-success').waitFor();
  await computer.getByTestId('profile-button').waitFor();
  expect(clinic.faults).toEqual([]);
});
