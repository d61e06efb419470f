import { expect, it, vi } from 'vitest';
import { links } from '#/device/links';
import { SUPPORT_EMAIL } from '#/library/environment/buildSettings';
import { toasts$ } from '../toast';
import { openSupport } from './openSupport';

it('shows the e-mail address if the device has no application to open it', async () => {
  vi.spyOn(links, 'open').mockRejectedValue(new Error('No application for it'));
  await openSupport();
  expect(toasts$.peek().map(({ text }) => text)).toEqual([expect.stringContaining(SUPPORT_EMAIL)]);
});
