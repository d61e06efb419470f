/*
 * Checks the sentences that describe a release, and the form that changes a capability's level.
 * The sentences are tested as plain function results. The form runs in a rendered list whose tRPC
 * calls are replaced by the mocks in server, so a test can see exactly what would be sent. Those
 * mocks are shared by the tests and are set up again before each one.
 */
import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import type { CapabilityEntry, CapabilityRelease } from '@quorvelane/superadmin-db/answers';
import { cleanup, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showConsole } from '#test/showConsole';
import { CapabilityList } from './CapabilityList';
import { describeRelease } from './capabilityTexts';

/**
 * Vitest lifts vi.mock above the imports, so its factory can't use an ordinary constant of this
 * module. Creating the mocks in vi.hoisted makes them exist by then.
 */
const server = vi.hoisted(() => ({ list: vi.fn(), lagging: vi.fn(), setOverride: vi.fn(), clearOverride: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    platform: {
      clientCapabilities: {
        list: { query: server.list },
        lagging: { query: server.lagging },
        setOverride: { mutate: server.setOverride },
        clearOverride: { mutate: server.clearOverride },
      },
    },
  },
}));

const store = { minVersion: '1.4.0', minBuildNumber: 140, reachedDevices: true };
const describe = (release: Partial<CapabilityRelease>) => {
  // The defaults stand before the spread, so a case overrides what it names, as the first one
  // turns ios into web.
  const whole = { variant: 'ios', otaBundles: 0, unfixable: 0, ...release } as CapabilityRelease;
  // The text has invisible marks, which keep Latin words and versions in order.
  return dropDirectionMarks(describeRelease(whole, { lacking: { byVariant: { ios: 7 } } }, String));
};

// Some cases fit several answers on purpose, to pin their order: web wins over two bundles and a
// store release, and bundles win over a store release. Only ios has a lacking count, so the web
// case says 0 and the others 7.
it.each<[string, Partial<CapabilityRelease>, string]>([
  ['browsers', { variant: 'web', store, otaBundles: 2 }, 'الويب — الأجهزة التي لا تدعمه: 0 · النسخة المنشورة حاليًا'],
  ['bundles', { store, otaBundles: 2 }, 'App Store — الأجهزة التي لا تدعمه: 7 · متوفّر عبر التحديث المباشر'],
  ['a release', { store }, 'App Store — الأجهزة التي لا تدعمه: 7 · متوفّر من 1.4.0 (140)'],
  [
    'one that nobody has',
    { store: { reachedDevices: false } },
    'App Store — الأجهزة التي لا تدعمه: 7 · منشور من ؟ (؟)، ولم يصل إلى أي جهاز بعد',
  ],
  [
    'nothing',
    { unfixable: 3 },
    'App Store — الأجهزة التي لا تدعمه: 7 · لا يوجد إصدار منشور يدعمه · لا يصل إليها تحديث يدعمه: 3',
  ],
])('says which update has a capability: %s', (_, release, text) => {
  expect(describe(release)).toBe(text);
});

const capability: CapabilityEntry = {
  token: 'packed_uploads',
  level: 'required',
  defaultLevel: 'optional',
  isOverridden: true,
  lacking: { byVariant: { ios: 7 } },
  releases: [],
};
const answer = { capabilities: [capability], windowDays: 30, active: { installs: 40, users: 12 } };

beforeEach(() => {
  // The reset drops the calls and the answers of the test before. The list gets its answer
  // afterwards, because the reset would remove that too.
  for (const call of Object.values(server)) call.mockReset().mockResolvedValue(undefined);
  server.list.mockResolvedValue(answer);
});
afterEach(cleanup);

it('changes a level, or returns to the default, only with a reason', async () => {
  const { user } = showConsole(<CapabilityList canUpdate refresh={{ refreshControl: undefined }} />);
  await user.click(await screen.findByTestId('capability-change-packed_uploads'));
  // Not empty, yet both buttons refuse it. The space at its end matters later: typing goes on from
  // here, and the two parts together make the reason that is expected below.
  await user.type(await screen.findByTestId('capability-reason'), 'لا ');
  await user.click(screen.getByTestId('capability-clear-override'));
  await screen.findByText('اكتب سبب العودة إلى المستوى الافتراضي');
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('اكتب سبب التغيير');
  expect(server.clearOverride).not.toHaveBeenCalled();
  expect(server.setOverride).not.toHaveBeenCalled();

  await user.type(screen.getByTestId('capability-reason'), 'حاجة');
  await user.click(screen.getByTestId('capability-level-recommended'));
  await user.click(screen.getByTestId('form-submit'));
  // The first call loads the list when it opens, and the second is the refetch after the change.
  await waitFor(() => expect(server.list).toHaveBeenCalledTimes(2));
  expect(server.setOverride.mock.calls).toEqual([
    [{ token: 'packed_uploads', level: 'recommended', reason: 'لا حاجة' }],
  ]);
});
