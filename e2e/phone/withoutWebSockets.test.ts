/*
 * Refuses every WebSocket and checks that a browser and a phone still receive each other's new
 * patients. The refusal is set up before either signs in, so neither can hold a socket from
 * earlier.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocketServer } from 'ws';
import { type Clinic, openClinic } from '../support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('lets people in, and brings them what the others save, also where no WebSockets pass', async () => {
  // Replaced on the prototype, so it also reaches servers that were created before this line.
  const sockets = vi.spyOn(WebSocketServer.prototype, 'handleUpgrade');
  // Answers the upgrade request with a plain HTTP refusal and ends the connection.
  sockets.mockImplementation((_, socket) => void socket.end('HTTP/1.1 426 Upgrade Required\r\n\r\n'));
  const huda = await clinic.signIn('assistant');
  const phone = await clinic.openPhone('receptionist');

  await huda.getByRole('button', { name: 'إضافة مريض' }).click();
  await huda.getByLabel('الاسم الأول').fill('بعيدة');
  await huda.getByRole('button', { name: 'حفظ' }).click();
  await phone.sees('بعيدة');

  await phone.press('add-patient-button');
  await phone.type('patient-first-name', 'قريبة');
  await phone.press('form-save');
  // The list searches for whom she has added.
  await huda.goto('/patients');
  await huda.getByText('قريبة', { exact: true }).waitFor();
  sockets.mockRestore();
  expect(clinic.faults).toEqual([]);
});
