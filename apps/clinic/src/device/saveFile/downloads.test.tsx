/*
 * Saves 25 files in a row on a fake clock, noting when each link is clicked, and checks that the
 * pace stays below the browser's limit.
 */
import { expect, it, vi } from 'vitest';
import { downloads } from './index.web';

/** What Chromium lets through in a second. */
const AT_MOST = 10;

it('leaves the browser the time that it wants between many files', async () => {
  vi.useFakeTimers();
  const startedAt: number[] = [];
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => startedAt.push(Date.now()));
  const saveAll = async () => {
    for (let file = 0; file < 25; file++) {
      if (downloads !== 'unsupported' && downloads.kind === 'browser') await downloads.save('blob:scan', `${file}.jpg`);
    }
  };
  const all = saveAll();
  await vi.runAllTimersAsync();
  await all;
  expect(startedAt).toHaveLength(25);
  // Compares each start with the one ten places later: at 110 ms apart that is 1100 ms, above
  // 1000. The last ten have no such partner, and infinity lets them pass.
  for (const [place, time] of startedAt.entries())
    expect((startedAt[place + AT_MOST] ?? Number.POSITIVE_INFINITY) - time).toBeGreaterThan(1000);
  click.mockRestore();
  vi.useRealTimers();
});
