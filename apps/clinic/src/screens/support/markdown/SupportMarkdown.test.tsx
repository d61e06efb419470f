/*
 * Renders `SupportMarkdown` with hostile, nested and localised input and checks the resulting
 * page. `links.open` is replaced by a spy, so the tests can tell which addresses would have been
 * opened, and `QuestionHost` stands beside the message to show the question asked before foreign
 * links.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { QuestionHost } from '#/components/alert/QuestionHost';
import { links } from '#/device/links';
import { serviceDomain } from '#/library/environment/environment';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { SupportMarkdown } from './SupportMarkdown';

const open = vi.spyOn(links, 'open');
// The reset drops the calls of the test before; the resolved value has to be set after it, so that
// opening a link does nothing but get recorded.
beforeEach(() => open.mockReset().mockResolvedValue());
afterEach(cleanup);

const show = (markdown: string) =>
  render(
    <LocaleProvider locale="ar-SY-u-nu-arab">
      <SupportMarkdown markdown={markdown} variant="theirs" />
      <QuestionHost />
    </LocaleProvider>,
  ).container;

it('draws HTML as text, and runs and fetches none of it', () => {
  const text = '<img src=x onerror=alert(1)> <b>**ورق**</b>\n\n<script>alert(1)</script>\n\n[ملاحظة]: مهمّة';
  const page = show(`${text}\n\n![صورة](https://spy.test/pixel.png)`);
  expect(page.querySelector('img, script, b, a')).toBeNull();
  expect(page.textContent).toContain('<img src=x onerror=alert(1)> <b>ورق</b>');
  // Markdown takes a line such as `[x]: y` for the definition of a link and would draw nothing, so
  // this checks that the user's words survive.
  expect(page.textContent).toContain('<script>alert(1)</script>[ملاحظة]: مهمّة');
  expect(screen.getByRole('link').textContent).toBe('صورة');
});

it('numbers lists in the locale’s digits, and shows which tasks are done', () => {
  const page = show('3. أعيدي التشغيل\n4. اطبعي\n\n- [x] جرّبت\n- [ ] لم أجرّب');
  // The list starts at 3, so index 0 gives ٣ and index 1 gives ٤, each after a right-to-left mark.
  // Tasks show a box instead of the bullet.
  expect(page.textContent).toBe('\u200f٣.أعيدي التشغيل\u200f٤.اطبعي☑جرّبت☐لم أجرّب');
});

it('opens our own sites at once, asks before it opens others, and refuses unsafe links', async () => {
  const ours = `https://${serviceDomain('net')}/help`;
  show(`[أ](javascript:alert%281%29) [ب](${ours}) [ج](https://other.test/a)`);
  fireEvent.click(screen.getByRole('link', { name: 'أ' }));
  fireEvent.click(screen.getByRole('link', { name: 'ب' }));
  // The unsafe link was clicked first, so a list with our address alone shows that it opened
  // nothing.
  await vi.waitFor(() => expect(open.mock.calls).toEqual([[ours]]));

  fireEvent.keyDown(screen.getByRole('link', { name: 'ج' }), { key: 'Enter' });
  fireEvent.click(await screen.findByRole('button', { name: 'إلغاء' }));
  fireEvent.click(screen.getByRole('link', { name: 'ج' }));
  await screen.findByText(/other\.test/);
  // The count is still one after a cancelled question and while a second one waits: only the
  // confirmation below opens the address.
  expect(open).toHaveBeenCalledOnce();
  fireEvent.click(screen.getByRole('button', { name: 'فتح الرابط' }));
  await vi.waitFor(() => expect(open).toHaveBeenLastCalledWith('https://other.test/a'));
});

it.each(['> ', '- ', '1. ', '**a *b ', '[', '<a ', '~~a ', '`'])('draws 10,000 characters of %j', (piece) => {
  // `repeat` drops fractions: the piece of 7 characters is repeated 1,428 times, for 9,996
  // characters. The word at the end shows that nothing was cut off, even below 5,000 nested
  // quotes.
  const text = `${piece.repeat(10_000 / piece.length)}النهاية`;
  expect(show(text).textContent).toContain('النهاية');
});
