import { HOUR_MS } from '@quorvelane/domain/durations';
import { screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { serverLead$ } from '#/library/api/serverClock';
import { openTestClinic } from '#test/openTestClinic';
import { SystemAlertsBanner } from './SystemAlertsBanner';

it('shows each notice in Arabic, or else in another language, until it expires', async () => {
  const clinic = await openTestClinic();
  const soon = new Date(Date.now() + HOUR_MS).toISOString();
  const notices: [string, Record<string, string>, object?][] = [
    ['both', { en_US: 'Upkeep', ar_SY: 'صيانة' }, { expires_at: soon }],
    ['english', { en_US: 'Call us' }],
    ['silent', {}],
    ['over', { ar_SY: 'انتهت' }, { expires_at: '2026-01-01T00:00:00.000Z' }],
    ['others', { ar_SY: 'للدخول' }, { audience: 'unauthenticated' }],
  ];
  for (const [index, [id, texts, more]] of notices.entries()) {
    const alert = { id, level: 'info', audience: 'all', dismissibility: 'persistent', updated_at: `${9 - index}` };
    await clinic.insert('system_alerts', { ...alert, ...more });
    for (const [locale, message] of Object.entries(texts)) {
      await clinic.insert('alert_translations', { id: `${id}-${locale}`, alert_id: id, locale, message });
    }
  }
  await clinic.show(<SystemAlertsBanner />);
  await waitFor(() =>
    expect(screen.getAllByRole('status').map((strip) => strip.textContent)).toEqual(['صيانة', 'Call us']),
  );
  await clinic.close();
});

it('shows a notice until it expires by the server’s clock, though the device’s runs ahead', async () => {
  const clinic = await openTestClinic();
  const lead = Date.now() - 2 * HOUR_MS - performance.now();
  serverLead$.set({ least: lead, most: lead });
  const expires_at = new Date(Date.now() - HOUR_MS).toISOString();
  await clinic.insert('system_alerts', { id: 'open', level: 'info', dismissibility: 'persistent', expires_at });
  await clinic.insert('alert_translations', { id: 'text', alert_id: 'open', locale: 'ar_SY', message: 'صيانة' });
  await clinic.show(<SystemAlertsBanner />);
  expect((await screen.findByRole('status')).textContent).toBe('صيانة');
  serverLead$.set(null);
  await clinic.close();
});
