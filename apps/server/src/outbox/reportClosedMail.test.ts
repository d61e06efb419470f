/*
 * Runs `reportClosedMail` against a local mail server that can leave and come back, and reads what
 * it writes to the console. The spies also keep that output out of the test's own, and are taken
 * away after each test together with the fake timers.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, expect, it, vi } from 'vitest';
import { publicly } from '../test/fetchPublicly.ts';
import { startMailServer } from '../test/startMailServer.ts';
import { reportClosedMail } from './reportClosedMail.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('says that the mail server is away, and when it is back', async () => {
  const mail = await startMailServer();
  await mail.leave();
  const [failures, news] = [vi.spyOn(console, 'error').mockReturnValue(), vi.spyOn(console, 'log').mockReturnValue()];
  // Just `setTimeout` is faked: the minute until the next try can be skipped.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  await reportClosedMail({ ...publicly, smtpUrl: mail.url });
  expect(failures.mock.lastCall?.join(' ')).toContain('NO MAIL CAN BE SENT NOW');

  await mail.comeBack();
  vi.advanceTimersByTime(MINUTE_MS);
  await vi.waitFor(() => expect(news).toHaveBeenCalledWith('SMTP_URL: mail can be sent again.'));
  // The second try is told that the failure was reported, so it adds no further error.
  expect(failures).toHaveBeenCalledTimes(1);
  await mail.stop();
});

it('says what to write for a port on which encryption begins later', async () => {
  const mail = await startMailServer();
  const failures = vi.spyOn(console, 'error').mockReturnValue();
  // With `smtps:`, encryption would begin at once, which this server doesn't expect.
  await reportClosedMail({ ...publicly, smtpUrl: mail.url.replace('smtp:', 'smtps:') });
  expect(failures.mock.lastCall?.join(' ')).toContain('begin SMTP_URL with smtp://');
  await mail.stop();
});
