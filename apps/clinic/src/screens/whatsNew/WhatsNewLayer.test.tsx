/*
 * Runs the What's New layer against a test clinic with its own database, and checks when it opens
 * by itself, which writes follow and when it closes. Before each test three notes are stored, with
 * the reading and closing history of the user `rana`. A test renders the layer through `show`,
 * brings on a sync if it needs one, and then compares the screen, `isWhatsNewOpen$` and the rows
 * read by `viewed` and `dismissed`. That open state lives outside the component, so it is reset
 * after each test.
 */
import { setTimeout } from 'node:timers/promises';
import { act, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Pressable, TextInput } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { useBackPress } from '#/components/useBackPress';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import WhatsNewLayer from './WhatsNewLayer';
import { closeWhatsNew, isWhatsNewOpen$, openWhatsNew } from './whatsNewState';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Zoom counts as closed already, so only the search note can make the layer open by itself. No
  // row in `tips` has the type `given_up`.
  await clinic.insert('user_preferences', {
    id: 'preferences',
    user_id: 'rana',
    whats_new_dismissed_intrusive_tips: '["calendar_zoom_2026","given_up"]',
  });
  await clinic.insert(
    'tips',
    { id: 'tasks', type: 'calendar_tasks_2026', intrusive: 0, created_at: '1' },
    { id: 'zoom', type: 'calendar_zoom_2026', intrusive: 1, created_at: '2' },
    { id: 'search', type: 'appointment_search_2026', intrusive: 1, created_at: '3' },
  );
  // Tasks is read and zoom is not, so the layer begins at zoom, the second page.
  await clinic.insert('tip_views', { id: 'view', tip_id: 'tasks', user_id: 'rana' });
  // A view by another user must not make zoom count as read for `rana`.
  await clinic.insert('tip_views', { id: 'other', tip_id: 'zoom', user_id: 'samer' });
});
afterEach(async () => {
  vi.restoreAllMocks();
  closeWhatsNew();
  await clinic.close();
});

/**
 * `more` overrides the signed-in user's values, and `beside` is rendered next to the layer under
 * the same provider.
 */
const show = (more: Partial<UserContextValue> = {}, beside?: ReactNode) =>
  clinic.show(
    <UserProvider value={{ userId: 'rana', onboardingCompleted: true, ...more } as UserContextValue}>
      <WhatsNewLayer />
      {beside}
    </UserProvider>,
  );
/** A sync, which also brings what other devices changed. */
const finishSync = () => act(async () => clinic.changeStatus({ lastSyncedAt: new Date() } as object));
const page = (name: string) => screen.findByRole('heading', { name });
const viewed = async () => {
  const views = clinic.db.selectFrom('tip_views').select('tip_id').where('user_id', '=', 'rana').orderBy('tip_id');
  return (await views.execute()).map(({ tip_id }) => tip_id);
};
const dismissed = async () => {
  const preferences = clinic.db.selectFrom('user_preferences').select('whats_new_dismissed_intrusive_tips as types');
  return (await preferences.executeTakeFirst())?.types;
};

it('opens by itself after the first sync, and records for all devices that it was closed', async () => {
  const user = await show();
  // Until a sync it isn't known what was closed on other devices, so the layer waits.
  expect(isWhatsNewOpen$.peek()).toBe(false);
  await finishSync();
  await page('تكبير التقويم');
  // Zoom and search are the two unread notes; tasks has a view.
  expect(clinic.track).toHaveBeenCalledExactlyOnceWith('whats_new:opened', { source: 'auto', unseenCount: 2 });

  await user.click(screen.getByRole('button', { name: 'إغلاق' }));
  // `given_up` drops out for want of a row, and tasks because it is not intrusive. Search is
  // recorded although its page was never shown.
  await waitFor(async () => expect(await dismissed()).toBe('["calendar_zoom_2026","appointment_search_2026"]'));
  // Closing marks nothing more as read: only zoom, the page that was shown, has been added.
  expect(await viewed()).toEqual(['tasks', 'zoom']);
  await clinic.sync();
  expect(isWhatsNewOpen$.peek()).toBe(false);
});

/**
 * Takes over the back button without being a layer, which must not count as an open layer.
 */
const SingleDay = () => {
  useBackPress(true, () => {});
  return null;
};

it('opens by itself also while the back button leads to a former step of the page, as from a single day', async () => {
  await show({}, <SingleDay />);
  await finishSync();
  await page('تكبير التقويم');
});

it('closes on this device, too, when it was closed on another one', async () => {
  await show();
  await finishSync();
  await page('تكبير التقويم');
  // Holds both intrusive types, so the layer sees all of its intrusive notes as closed.
  const types = '["calendar_zoom_2026","appointment_search_2026"]';
  await clinic.db.updateTable('user_preferences').set({ whats_new_dismissed_intrusive_tips: types }).execute();
  await clinic.sync();
  await waitFor(() => expect(isWhatsNewOpen$.peek()).toBe(false));
});

it('opens only once no other layer is open and the user is not typing', async () => {
  const user = await show(
    {},
    <>
      <TextInput aria-label="بحث" />
      <ResponsiveLayer
        title="مريض جديد"
        trigger={(props) => <Pressable role="button" aria-label="إضافة" {...props} />}
      />
    </>,
  );
  await user.click(screen.getByRole('button', { name: 'إضافة' }));
  // The notes are due from here on, but the open layer holds them back.
  await finishSync();
  expect(isWhatsNewOpen$.peek()).toBe(false);

  await user.click(screen.getByRole('button', { name: 'إغلاق' }));
  await user.click(screen.getByRole('textbox', { name: 'بحث' }));
  // Longer than the second between two tries, so at least one try falls while the field has the
  // focus.
  await act(() => setTimeout(1100));
  expect(isWhatsNewOpen$.peek()).toBe(false);
  await user.tab();
  await page('تكبير التقويم');
});

it('does not open by itself before the first steps are done', async () => {
  await show({ onboardingCompleted: false });
  await finishSync();
  expect(isWhatsNewOpen$.peek()).toBe(false);
});

it('when opened from the menu, marks each page as read once, and records no dismissal', async () => {
  const user = await show();
  await act(async () => openWhatsNew());
  await page('تكبير التقويم');
  await user.click(screen.getByRole('button', { name: 'السابق' }));
  await page('المهام في التقويم');
  // Tasks had a view before, so returning to it must not add a second one.
  await clinic.sync();
  expect(await viewed()).toEqual(['tasks', 'zoom']);

  // On the first page ArrowRight finds no page before it and does nothing; the two ArrowLeft
  // presses then lead from page 0 to page 2.
  await user.keyboard('{ArrowRight}{ArrowLeft}{ArrowLeft}');
  await page('البحث في المواعيد');
  await user.click(screen.getByRole('button', { name: 'تمّ' }));
  await waitFor(async () => expect(await viewed()).toEqual(['search', 'tasks', 'zoom']));
  expect(isWhatsNewOpen$.peek()).toBe(false);
  // The stored list is untouched, even `given_up`, since the layer did not open by itself.
  expect(await dismissed()).toBe('["calendar_zoom_2026","given_up"]');
});

it('tries again to mark a page as read after a failed write', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only the first insert fails, which is the view of zoom; later ones reach the database again.
  vi.spyOn(clinic.db, 'insertInto').mockImplementationOnce(() => {
    throw new Error('The disk is full');
  });
  const user = await show();
  await act(async () => openWhatsNew());
  await page('تكبير التقويم');
  expect(await viewed()).toEqual(['tasks']);
  // Going to tasks and back makes zoom the unread page anew, which sets off the second write.
  await user.keyboard('{ArrowRight}{ArrowLeft}');
  await waitFor(async () => expect(await viewed()).toEqual(['tasks', 'zoom']));
});

it('leaves out notes on pages that the user may not open', async () => {
  clinic.refused.add('own_tasks.read').add('non_own_tasks.read');
  await show();
  await act(async () => openWhatsNew());
  await page('تكبير التقويم');
  expect(screen.queryByText('المهام في التقويم')).toBeNull();
  // One dot each for zoom and search.
  expect(screen.getAllByRole('button', { name: /^الصفحة/ })).toHaveLength(2);
});
