/*
 * Runs the setup flow against a test clinic's database, with the server calls mocked and the clock
 * faked. The component Clinics plays the list of clinics on the device, which a test extends
 * through `arrive` to let one come late. The tests then press buttons by their test id and look at
 * the screen, the rows written or the server calls. The last two open the flow repeatedly over the
 * same database, to see what it remembers.
 */
import { act, cleanup, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { router } from '#test/expo-router';
import { openTestClinic } from '#test/openTestClinic';
import { OnboardingSetupFlow } from './OnboardingSetupFlow';
import { forgetResourcesDrafts } from './resourcesDrafts';

/**
 * Vitest lifts vi.mock above the imports, so the functions its factories use must be hoisted as
 * well.
 */
const server = vi.hoisted(() => ({
  completeMembership: vi.fn(),
  completeOnboarding: vi.fn(),
  memberships: vi.fn(),
}));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    onboarding: { completeMembership: { mutate: server.completeMembership } },
    account: { completeOnboarding: { mutate: server.completeOnboarding } },
  },
}));
vi.mock('#/library/signedIn/useTRPC', () => ({
  useTRPC: () => ({
    onboarding: {
      state: {
        // The same key as the query's below, so a filter made from it matches that query.
        queryFilter: () => ({ queryKey: ['onboarding'] }),
        // The caller's options are passed on, so its refetching settings apply to the mocked query
        // too.
        queryOptions: (_input: undefined, options: object) => ({
          ...options,
          queryKey: ['onboarding'],
          // Asks the mock at each fetch, so the answer is the one set by the time of fetching.
          queryFn: async () => ({ memberships: server.memberships() }),
        }),
      },
    },
    profile: { get: { queryOptions: () => ({ queryKey: ['profile'], queryFn: () => null }) } },
  }),
}));
vi.mock('#/library/signOut/useSignOutAndPurge', () => ({ useSignOutAndPurge: () => vi.fn() }));
// Stands in for the devices step with a bare word, which the test about resuming looks for.
vi.mock('../steps/DevicesStep', () => ({ DevicesStep: () => 'devices' }));

/**
 * Once this much time has passed, the flow stops showing its general wait, and a clinic that
 * hasn't arrived gets the "on its way" screen.
 */
const LISTING_MS = 15_200;

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const went = vi.spyOn(router, 'replace');
beforeEach(async () => {
  clinic = await openTestClinic();
  // The clock also moves along with real time; otherwise the polling of findByTestId and the
  // database's work could stall.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  Object.assign(clinic.currentStatus, { lastSyncedAt: new Date() });
  await clinic.insert('resolved_permissions', { id: 'p', organization_id: 'clinic', user_id: 'lina' });
  await clinic.insert('user_preferences', { id: 'preferences', user_id: 'lina' });
  server.completeMembership.mockReset().mockResolvedValue(undefined);
  server.completeOnboarding.mockReset().mockResolvedValue(undefined);
  went.mockClear();
});
afterEach(async () => {
  // Comes before closing the clinic, so that whatever closing waits for runs on the real clock.
  vi.useRealTimers();
  // Drafts outlive the unmounted screen, so one test's choices could otherwise turn up in the
  // next.
  forgetResourcesDrafts();
  await clinic.close();
});

const named = (id: string) => ({ id, name: id, roles: ['assistant'] });
/**
 * Set whenever Clinics renders. Calling it changes React state from outside, hence the act around
 * each call.
 */
let arrive: (ids: string[]) => void;

/** The clinic "other" is open; those that arrive can be chosen. */
function Clinics({ children, arrived }: { children: React.ReactNode; arrived: string[] }) {
  // `arrived` is just the starting list; later changes go through `arrive`.
  const [ids, setIds] = useState(arrived);
  const [organizationId, setSelectedOrganizationId] = useState('other');
  arrive = setIds;
  // Holds only the part of the context that these tests need, which is why it is cast below.
  const value = {
    ...{ organizationId, setSelectedOrganizationId, refetchOrganizations: async () => {} },
    allOrganizations: ids.map(named),
  };
  return <OrganizationProvider value={value as unknown as OrganizationContextValue}>{children}</OrganizationProvider>;
}

/**
 * The path "own" takes a single clinic, so it uses the first id alone; "invited" takes the whole
 * list.
 */
const open = async (organizationIds: string[], arrived: string[], path: 'own' | 'invited' = 'own') => {
  await clinic.show(
    <Clinics arrived={arrived}>
      <UserProvider value={{ userId: 'lina', profile: {}, refetchProfile: () => {} } as unknown as UserContextValue}>
        <OnboardingSetupFlow
          resume={
            path === 'own'
              ? { at: 'own.ready', organizationId: organizationIds[0] ?? '' }
              : { at: 'invited.ready', organizationIds }
          }
        />
      </UserProvider>
    </Clinics>,
  );
};
/**
 * Runs the timers due in this span along with the promises between them, and lets React apply the
 * updates.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const press = async (testId: string) => {
  await act(async () => (await screen.findByTestId(testId)).click());
  // A new step takes no press in its first moment.
  await pass(1000);
};
const hours = () => clinic.db.selectFrom('organization_work_schedules').select('organization_id').execute();

it('waits for a clinic that arrives late, writes into no other meanwhile, and then shows its step', async () => {
  await open(['clinic'], ['other']);
  expect(screen.getByTestId('onboarding-wait')).toBeDefined();
  await pass(LISTING_MS);
  expect(screen.getByTestId('onboarding-clinic-on-its-way')).toBeDefined();
  await press('onboarding-next');
  // The button was pressed while the clinic was missing: the hours must not land in "other", which
  // is the selected clinic.
  expect(await hours()).toEqual([]);
  await act(async () => arrive(['other', 'clinic']));
  await pass(500);
  expect(screen.getByTestId('inline-schedule-clinic')).toBeDefined();
  await press('onboarding-next');
  // The set ignores how many rows there are and checks that they all belong to the late clinic.
  expect(new Set((await hours()).map((row) => row.organization_id))).toEqual(new Set(['clinic']));
});

// The server's memberships decide between the two cases: while the clinic is listed the flow keeps
// waiting for it, and with an empty list there is nothing left to wait for.
it.each([
  { what: 'a clinic that is still on its way once it has arrived', memberships: [{ organizationId: 'clinic' }] },
  { what: 'the application at once if the user has been removed from the clinic', memberships: [] },
])('opens $what', async ({ memberships }) => {
  server.memberships.mockReturnValue(memberships);
  await open(['clinic'], ['other'], 'invited');
  await pass(LISTING_MS);
  // Skips steps until the hub appears. The limit of five keeps a flow that never gets there from
  // looping for ever.
  for (let step = 0; step < 5 && !screen.queryByTestId('onboarding-hub'); step++) await press('onboarding-skip');
  await press('onboarding-hub-app');
  if (memberships.length > 0) {
    expect(screen.getByTestId('onboarding-clinic-on-its-way')).toBeDefined();
    // Onboarding must not be completed before the clinic is on the device.
    expect(server.completeOnboarding).not.toHaveBeenCalled();
    await act(async () => arrive(['other', 'clinic']));
    await pass(1000);
  }
  expect(server.completeOnboarding).toHaveBeenCalledOnce();
});

it('enables the button after the hours only once they are known', async () => {
  // The clinic is in the list already, but its first sync isn't complete, so missing hours don't
  // yet mean that it has none.
  clinic.changeStatus({ isFirstSyncCompleted: false });
  await open(['clinic'], ['clinic']);
  await pass(LISTING_MS);
  // Looks the button up at each call, since it may have been rendered anew.
  const isOffered = () => !(screen.getByTestId('onboarding-next') as HTMLButtonElement).disabled;
  expect(isOffered()).toBe(false);
  await act(async () => clinic.changeStatus({ isFirstSyncCompleted: true }));
  await pass(500);
  expect(isOffered()).toBe(true);
});

it('names clinics whose rows are not on the device yet', async () => {
  // The device knows only "other", so this name can come from nowhere but the server's answer.
  server.memberships.mockReturnValue([{ organizationId: 'clinic', name: 'عيادة النور' }]);
  await open(['clinic', 'other'], ['other'], 'invited');
  expect(await screen.findByText('عيادة النور')).toBeDefined();
});

/**
 * Unmounts the flow and opens it again over the same database and drafts, as reloading the page
 * would. It also serves as the first opening, when nothing is mounted yet.
 */
const reload = async () => {
  cleanup();
  await open(['clinic'], ['clinic']);
  await pass(LISTING_MS);
};

it('brings no removed chair back after a reload', async () => {
  await reload();
  // The values merely count the two steps passed on the way to the chairs.
  for (const _ of ['hours', 'services']) await press('onboarding-skip');
  await act(async () => screen.getByRole('button', { name: 'حذف الكرسي الكرسي 2' }).click());
  await press('onboarding-next');
  await reload();
  // After the reload the flow stands past the chairs, so one step back shows what was kept.
  await press('onboarding-back');
  expect(screen.getByText('الكرسي 1')).toBeDefined();
  expect(screen.queryByText('الكرسي 2')).toBeNull();
});

// Saves the two proposed chairs, then removes one directly in the database. With the drafts gone,
// the step can only show the clinic's rows.
it('resumes at the same step on another device, and proposes no chairs to a clinic that has some', async () => {
  await reload();
  for (const _ of ['hours', 'services']) await press('onboarding-skip');
  await press('onboarding-next');
  await clinic.db.deleteFrom('chairs').where('name', '=', 'الكرسي 2').execute();

  // Another device knows only what the clinic has.
  forgetResourcesDrafts();
  await reload();
  expect(screen.getByText('devices')).toBeDefined();
  await press('onboarding-back');
  expect(screen.getByText('الكرسي 1')).toBeDefined();
  expect(screen.queryByText('تسويق')).toBeNull();
  // Saving the step again must neither double the remaining chair nor bring the second one back.
  await press('onboarding-next');
  const chairs = await clinic.db.selectFrom('chairs').select('name').execute();
  expect(chairs).toEqual([{ name: 'الكرسي 1' }]);
});
