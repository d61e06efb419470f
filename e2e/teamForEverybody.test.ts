/*
 * Looks for cut texts and accessibility faults in the team settings under hard conditions: a
 * narrow phone, a dark scheme, the largest letters and a very long name. The setup gives that name
 * to the doctor and to a pending invite. A single owner's page then goes from the members to the
 * question before disabling, to the invites and into the wizard for a new user, and is examined at
 * each stop.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { findClipped } from './support/findClipped.ts';
import { findSeriousFaults } from './support/findSeriousFaults.ts';

const LONG_NAME = 'عبد الرحمن محمّد نور الدين الخطيب الأنصاري';
const SMALL = { width: 320, height: 568 };

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
  const { rows } = clinic.server.services;
  const { user_id, organization_id } = clinic.memberOf('doctor');
  const profile = rows.find('user_profiles', { user_id })[0];
  clinic.write('user_profiles', profile?.id ?? '', { ...profile, first_name: LONG_NAME });
  const now = new Date().toISOString();
  // The invite has to be open while the tests run: 1e9 milliseconds put its expiry about eleven
  // and a half days ahead.
  clinic.add('user_organization_invites', {
    organization_id,
    inviter_user_id: clinic.memberOf('owner').user_id,
    invited_name: LONG_NAME,
    invited_email: 'abdulrahman.mohammad.noureddin.alkhatib@dental-center.example.com',
    roles: ['doctor'],
    status: 'pending',
    expires_at: new Date(Date.now() + 1e9).toISOString(),
    created_at: now,
    updated_at: now,
  });
});
afterAll(() => clinic.close());

/** Finds cut texts and accessibility faults. The dots between short facts may be cut, where a line begins. */
const findFaults = async (page: Page) => {
  const clipped = (await findClipped(page)).filter((text) => text !== '·');
  const faults = await findSeriousFaults(page);
  // Goes back to the small size after measuring, so a caller may widen the window for one check:
  // after the one at 1024 by 768, the next steps run at 320 by 568 again.
  await page.setViewportSize(SMALL);
  return [...clipped, ...faults];
};

it('shows long names whole on a small phone with the largest letters, without accessibility faults', async () => {
  const rana = await clinic.signIn('owner', { ...PHONE, viewport: SMALL, colorScheme: 'dark' });
  const key = `user.${clinic.memberOf('owner').user_id}/uiFontSize`;
  // Stored under the user's own key and as JSON, quotes included, before the page is loaded that
  // should use it.
  await rana.evaluate((name) => localStorage.setItem(name, JSON.stringify('xl')), key);
  await rana.goto('/settings/team');
  await rana.getByText(LONG_NAME).waitFor();
  expect(await findFaults(rana)).toEqual([]);
  await rana.getByTestId(`member-menu-${clinic.memberOf('doctor').id}`).click();
  await rana.getByRole('menuitem', { name: 'تعطيل' }).click();
  await rana.getByTestId('question-dialog').waitFor();
  expect(await findFaults(rana)).toEqual([]);
  // In a wide window, the answers of the question stand side by side.
  await rana.setViewportSize({ width: 1024, height: 768 });
  expect(await findFaults(rana)).toEqual([]);
  // Cancelling leaves the doctor enabled; the question was opened for its layout alone.
  await rana.getByRole('button', { name: 'إلغاء' }).click();

  await rana.getByTestId('team-tab-invites').click();
  await rana.getByText('abdulrahman').waitFor();
  expect(await findFaults(rana)).toEqual([]);

  await rana.getByRole('button', { name: 'إضافة مستخدم' }).click();
  await rana.getByTestId('role-tile-doctor').click();
  await rana.getByTestId('wizard-next').click();
  await rana.getByTestId('invite-permissions-editable-later').waitFor();
  expect(await findFaults(rana)).toEqual([]);
  expect(clinic.faults).toEqual([]);
});
