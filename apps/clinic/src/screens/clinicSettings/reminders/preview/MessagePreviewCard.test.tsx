/*
 * Renders the preview card against a test clinic, with the server's template query replaced by a
 * mock. One test makes the query fail and walks through pages, channel and gender on the app's own
 * wording; the other returns a template and checks how the clinic's number is inserted. The clinic
 * is shared by both tests, while rendered output and mock state are cleared after each.
 */
import { cleanup, screen, waitFor, within } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { MessagePreviewCard } from './MessagePreviewCard';

/**
 * vi.mock is moved above the imports, so its factory can only use a variable that is hoisted as
 * well.
 */
const query = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { appointmentReminders: { previewTemplates: { query } } } }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeAll(async () => {
  clinic = await openTestClinic();
  // The messages quote this name, and the template query is expected to carry this id.
  await clinic.insert('organizations', { id: 'clinic', name: 'عيادة الياسمين', timezone: 'Asia/Damascus' });
});
afterEach(() => {
  cleanup();
  // Clears both calls and answers; otherwise the exact call count in the second test would include
  // the first test's call.
  query.mockReset();
});
afterAll(() => clinic.close());

/** The message of the page that is shown. */
const shown = () =>
  screen.getByTestId('message-preview').querySelector('[class*=snap-start]:not([aria-hidden])') as HTMLElement;

it('says in a sentence which message is shown, and changes with it', async () => {
  // Without server templates, the card must still show complete messages.
  query.mockRejectedValue(new Error('away'));
  const user = await clinic.show(<MessagePreviewCard />);
  expect(screen.getByText('للتذكير بموعد لـ')).toBeTruthy();
  expect(shown().textContent).toContain('حساب تجاري');
  expect(screen.queryByTestId('message-preview-phone-link')).toBeNull();

  await user.click(screen.getByRole('button', { name: 'الصفحة 3 من 3' }));
  expect(screen.getByText('للإشعار بإلغاء موعد لـ')).toBeTruthy();
  expect(shown().textContent).toContain('أُلغيَ موعدك في عيادة الياسمين');
  // The layout runs right to left, so the right arrow goes back, from page 3 to page 2.
  await user.keyboard('{ArrowRight}');
  expect(screen.getByText('للإشعار بتغيير موعد لـ')).toBeTruthy();

  await user.click(screen.getByTestId('message-preview-channel'));
  await user.click(await screen.findByTestId('message-preview-channel-sms'));
  await user.click(screen.getByTestId('message-preview-gender'));
  // "none" is how the menu writes the null gender in its test ids.
  await user.click(await screen.findByTestId('message-preview-gender-none'));
  expect(screen.getByTestId('message-preview-gender').textContent).toBe('مريض لم يُسجّل جنسه');
  expect(shown().textContent).toContain('مرحبًا السيد/ة نور الأحمد، تغيّر موعدك');
  expect(shown().textContent).not.toContain('حساب تجاري');
});

it('shows the clinic’s number whole, as a link, in the server’s templates for it', async () => {
  const body = 'صيغة جديدة: {{contactInstruction}}.';
  // Covers only the reminder, which is the page shown first.
  query.mockResolvedValue({ templates: [{ kind: 'reminder', header: null, body, footer: null }] });
  await clinic.show(<MessagePreviewCard clinicPhoneE164="+963933456789" />);
  // The query answers after the first render, so the new wording has to be awaited.
  await waitFor(() => expect(shown().textContent).toContain('صيغة جديدة: يُرجى الاتصال بالعيادة على الرقم'));
  expect(query).toHaveBeenCalledExactlyOnceWith({ organizationId: 'clinic', withContactInstruction: true });
  // The link includes the two direction marks, which shows that the number was matched whole.
  expect(within(shown()).getByTestId('message-preview-phone-link').textContent).toBe('\u2066+963933456789\u2069');
});
