/*
 * Plays a support conversation between an assistant's phone and the helpdesk, with her desktop
 * signed in beside them. An answer has to show as unread on both of her devices, and reading it on
 * one clears the other. Then a message is written while the server is stopped, and sent again once
 * it is back. At the end, the server's own record is compared with what was written.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { conversationsOf } from '../apps/server/src/helpdesk/conversations.ts';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** The profile button, while it tells of an unread message. */
const unread = (page: Page) => page.getByRole('button', { name: /رسالة غير مقروءة/ });

const write = async (page: Page, text: string) => {
  await page.getByTestId('support-composer').fill(text);
  await page.getByTestId('support-send').click();
};

it('shows an answer on all devices of whoever asked, and sends a message once that the server missed', async () => {
  const phone = await clinic.signIn('assistant', PHONE);
  const desktop = await clinic.firstSignIn('assistant', DESKTOP);
  const support = await clinic.openDevice(DESKTOP);
  await support.goto('/helpdesk');

  await phone.goto('/settings/support/new');
  await write(phone, 'الطابعة لا تعمل');
  await phone.waitForURL(/support\/[\da-f-]{36}$/);
  // Kept to return to the conversation, and because its last part is the id by which the server
  // finds the messages.
  const thread = phone.url();
  // Leaves the conversation, so that the answer arrives while nobody is reading it.
  await phone.goto('/patients');
  await phone.getByTestId('patients').waitFor();

  await support.getByRole('listitem').filter({ hasText: 'الطابعة لا تعمل' }).getByRole('link').click();
  await support.getByLabel('الرد', { exact: true }).fill('هل هي موصولة؟');
  await support.getByRole('button', { name: 'إرسال' }).click();
  await Promise.all([unread(phone).waitFor(), unread(desktop).waitFor()]);

  await phone.goto(thread);
  await phone.getByText('هل هي موصولة؟').waitFor();
  await unread(desktop).waitFor({ state: 'detached' });

  await clinic.server.stop();
  await write(phone, 'نعم، وما زالت لا تعمل');
  await phone.getByText('لم يتم الإرسال').waitFor();
  // Leaves and reopens the conversation while the server is still down: the unsent message has to
  // outlast the view it was written in.
  await phone.getByRole('button', { name: 'رجوع' }).click();
  await phone.getByText('لم يتم الإرسال').click();
  await clinic.server.restart();
  await phone.getByRole('button', { name: 'إعادة المحاولة' }).click();
  await phone.getByText('لم يتم الإرسال').waitFor({ state: 'detached' });
  await support.getByText('نعم، وما زالت لا تعمل').waitFor();
  const messages = conversationsOf(clinic.server.services.store).messagesOf(thread.split('/').at(-1) ?? '');
  // Compares the whole list in order, so a message stored twice by the second attempt would show
  // up as a fourth entry.
  expect(messages.map(({ text }) => text)).toEqual(['الطابعة لا تعمل', 'هل هي موصولة؟', 'نعم، وما زالت لا تعمل']);
  expect(clinic.faults).toEqual([]);
});
