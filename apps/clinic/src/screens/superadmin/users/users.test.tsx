/*
 * Drives the console's account layers as an operator would, against a faked server. Each procedure
 * call ends in one mock, which looks up its answer by path in a shared table; tests fill that
 * table and later read back what was sent. The wrapper for rendering supplies permissions, the
 * local collections and a second factor whose outcome the test decides. The query client is the
 * application's own and shared by all tests, so its cache and the table are emptied after each
 * one.
 */
import type { ResourceMap } from '@quorvelane/domain/permissions';
import type { UserSummary } from '@quorvelane/superadmin-db/answers';
import type { UserMembershipDto } from '@quorvelane/superadmin-db/tables';
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { StepUpProvider } from '#/components/permissions/stepUp';
import { showAlert } from '#/device/alert';
import { readCopiedText } from '#/device/clipboard';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { PlatformPermissionCheckerProvider } from '#/library/permissions/platformPermissionChecker';
import { queryClient } from '#/library/signedIn/queryClient';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { windowMetrics } from '#test/windowMetrics';
import { SuperadminDbProvider } from '../frame/SuperadminDbContext';
import { CreateUserFormLayer } from './create/CreateUserFormLayer';
import { AssignToOrganizationFormLayer } from './edit/AssignToOrganizationFormLayer';
import { ChangeEmailFormLayer } from './edit/ChangeEmailFormLayer';
import { UserActionsMenu } from './UserActionsMenu';
import { UserClinics } from './UserClinics';
import { UsersSearch } from './UsersSearch';

/**
 * Receives every faked procedure call, as a path such as 'users.changeEmail' and the input.
 */
const { call } = vi.hoisted(() => ({ call: vi.fn<(path: string, input: unknown) => Promise<unknown>>() }));
vi.mock('#/library/api/trpc', () => {
  // Reads and changes share one function, so a test sees what was called, but not whether it was a
  // query or a mutation.
  const procedure = (path: string) => {
    const run = (input: unknown) => call(path, input);
    return { query: run, mutate: run };
  };
  // Makes procedures on demand: trpc.platform.users.search becomes 'users.search'. A misspelled
  // name therefore doesn't throw, but gets the default answer.
  const family = (name: string) => new Proxy({}, { get: (_, key) => procedure(`${name}.${String(key)}`) });
  return { trpc: { platform: new Proxy({}, { get: (_, name) => family(String(name)) }) } };
});
vi.mock('#/device/alert', () => ({ showAlert: vi.fn() }));
vi.mock('#/device/clipboard', () => ({ readCopiedText: vi.fn(), copyToClipboard: vi.fn() }));
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
vi.mock('../frame/SuperadminScreen', () => ({
  SuperadminScreen: ({ children }: { children: ReactNode }) => children,
}));

/**
 * What the server answers, by path. An Error is thrown, and a path without an entry answers with
 * an empty list.
 */
const answers: Record<string, unknown> = {};
const requestStepUp = vi.fn<() => Promise<boolean>>();
/**
 * The inputs sent to one procedure, in the order of the calls.
 */
const calls = (path: string) => call.mock.calls.filter(([called]) => called === path).map(([, input]) => input);

beforeEach(() => {
  isMouseDrivenUi$.set(true);
  // The reset also removes the implementation, so it is set again here. The table is read at the
  // time of each call, which lets a test change the answer between two presses.
  call.mockReset().mockImplementation(async (path) => {
    const answer = answers[path];
    if (answer instanceof Error) throw answer;
    return answer ?? { data: [] };
  });
  requestStepUp.mockReset();
});
afterEach(() => {
  // Unmounts first, so that no component is still watching the cache when it is cleared.
  cleanup();
  queryClient.clear();
  // The mock reads this very object, so its entries are deleted rather than the object replaced.
  for (const path of Object.keys(answers)) delete answers[path];
});

/**
 * Renders content within the providers that it needs, and returns the simulated user. By default
 * no permissions are passed; tests that depend on them name them.
 */
const show = (content: ReactNode, resolved: ResourceMap = {}) => {
  render(
    <QueryClientProvider client={queryClient}>
      <SafeAreaProvider initialMetrics={windowMetrics}>
        <LocaleProvider locale="ar-SY">
          <StepUpProvider request={requestStepUp}>
            <PlatformPermissionCheckerProvider userId="operator" payload={{ resolved, roles: [] }}>
              <SuperadminDbProvider>{content}</SuperadminDbProvider>
            </PlatformPermissionCheckerProvider>
          </StepUpProvider>
        </LocaleProvider>
      </SafeAreaProvider>
    </QueryClientProvider>,
  );
  return userEvent.setup();
};

/**
 * Has a phone number but no e-mail address, and no recorded activity.
 */
const hala: UserSummary = {
  userId: 'hala',
  firstName: 'هالة',
  lastName: 'قبّاني',
  email: null,
  phone: '+963944123456',
  createdAt: new Date('2026-10-03T09:40:00Z'),
  lastActivityAt: null,
  isBanned: false,
};

it('searches by a phone number pasted in Arabic digits, but not by names if the operator may not', async () => {
  answers['users.search'] = { data: [hala] };
  const user = show(<UsersSearch />, { users: { read: true } });
  const field = screen.getByTestId('users-search');
  await user.click(field);
  // The pasted number has Arabic digits and invisible direction marks. The request is expected
  // with Latin digits and without the marks, but with the inner spaces.
  await user.paste('\u200e٠٩٤٤ ١٢٣ ٤٥٦\u200e');
  await screen.findByTestId('user-row-hala');
  expect(calls('users.search')).toEqual([{ term: '0944 123 456' }]);

  await user.clear(field);
  await user.type(field, 'هالة');
  // Waiting for this hint comes first; the checks for what is absent would otherwise pass or fail
  // before the screen has reacted.
  await screen.findByText('تابع الكتابة للبحث');
  expect(screen.queryByTestId('user-row-hala')).toBeNull();
  // Still the one request from the phone number: the name was never sent.
  expect(calls('users.search')).toHaveLength(1);
});

it('changes nothing without the second factor, and says why the server refuses', async () => {
  const onClose = vi.fn();
  const user = show(<ChangeEmailFormLayer userId="hala" initialEmail="" isOpen onClose={onClose} />);
  await user.type(screen.getByTestId('email-input'), ' Hala@Example.com');
  // A declined second factor has to stop the change before any request, and leave the layer open
  // with its own message.
  requestStepUp.mockResolvedValue(false);
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('لم يكتمل تأكيد الهوية، ولم يُغيَّر البريد الإلكتروني.');
  expect(call).not.toHaveBeenCalled();

  // Now the factor is given, but the server refuses. Its own message is expected, not a general
  // one.
  requestStepUp.mockResolvedValue(true);
  answers['users.changeEmail'] = new Error('هذا العنوان لحساب آخر.');
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('هذا العنوان لحساب آخر.');
  expect(onClose).not.toHaveBeenCalled();

  // Without an entry the mock answers with an empty list, which counts as success here.
  delete answers['users.changeEmail'];
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // The refused attempt was recorded too, hence the last call. The address typed with a space and
  // capitals is sent trimmed and in lower case.
  expect(calls('users.changeEmail').at(-1)).toEqual({ userId: 'hala', email: 'hala@example.com', autoConfirm: true });
});

it('makes a user the owner of a new clinic, but not of an existing one', async () => {
  const user = show(<AssignToOrganizationFormLayer userId="hala" isOpen onClose={() => {}} />);
  // Reads the boxes in the order of this list, not in the order on the screen.
  const ticked = () =>
    ['owner', 'admin', 'doctor', 'assistant'].filter(
      (role) => screen.getByTestId(`role-${role}`).getAttribute('aria-checked') === 'true',
    );
  await user.click(screen.getByTestId('org-mode-new'));
  // The preset for a new clinic. The owner's box is ticked but disabled, while the doctor's can be
  // cleared.
  await waitFor(() => expect(ticked()).toEqual(['owner', 'doctor']));
  expect(screen.getByTestId('role-owner').getAttribute('aria-disabled')).toBe('true');
  await user.click(screen.getByTestId('role-doctor'));
  expect(ticked()).toEqual(['owner']);
  await user.type(screen.getByTestId('organization-name-input'), ' عيادة الأمل ');
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() =>
    expect(calls('users.assign')).toEqual([
      { userId: 'hala', organization: { kind: 'new', name: 'عيادة الأمل' }, roles: ['owner'] },
    ]),
  );
  // onClose does nothing here, so the layer is still open after saving. An existing clinic starts
  // without roles, and the owner's tick must not carry over.
  await user.click(screen.getByTestId('org-mode-existing'));
  await waitFor(() => expect(ticked()).toEqual([]));
});

it('does not say that no clinic matches when the search has failed', async () => {
  // Makes the failure show without retries. Clearing the cache after a test doesn't remove such
  // defaults, so this one also holds for the tests below.
  queryClient.setQueryDefaults(['platform', 'organizations', 'search'], { retry: false });
  answers['organizations.search'] = new Error('تعذّر الاتصال بالخادم.');
  const user = show(<AssignToOrganizationFormLayer userId="hala" isOpen onClose={() => {}} />);
  await user.click(screen.getByTestId('org-mode-existing'));
  await user.click(await screen.findByTestId('organization-picker'));
  await user.keyboard('الأمل');
  await screen.findByText('تعذّر عرض القائمة');
});

it('lists a clinic with several owners also for those after the first', async () => {
  // A membership as owner; the clinic's id serves as its name.
  const place = (id: string, clinic: string): UserMembershipDto => ({
    id,
    user_id: 'hala',
    organization_id: clinic,
    organization_name: clinic,
    roles: ['owner'],
    disabled_at: null,
    created_at: new Date(),
  });
  // This list has room for one owner per clinic. Hala is that owner of 'own', but 'shared' isn't
  // listed as hers, although her membership there has the owner's role.
  answers['organizations.list'] = {
    data: [{ id: 'own', name: 'own', created_at: new Date(), owner_user_id: 'hala' }],
  };
  answers['users.memberships'] = { data: [place('first', 'own'), place('second', 'shared')] };
  answers['organizations.activeBans'] = { data: [{ organizationId: 'own' }] };
  show(<UserClinics userId="hala" />, { team_members: { update: true }, organizations: { read_all: true } });
  await screen.findByTestId('owned-clinic-row-own');
  await screen.findByText('محظورة');
  // 'own' already stands among the owned clinics, so its membership isn't listed twice. The one in
  // 'shared' must appear, or that clinic would be missing altogether.
  expect(screen.queryByTestId('membership-row-first')).toBeNull();
  screen.getByTestId('membership-row-second');
  // Owners can't be disabled.
  expect(screen.queryByTestId('membership-menu-second')).toBeNull();
});

// Fails one of the two reads at a time, while the other answers with an empty list.
it.each(['users.memberships', 'organizations.list'])(
  'does not say that there are no clinics when they could not be read (%s)',
  async (path) => {
    queryClient.setQueryDefaults(['superadmin'], { retry: false });
    answers[path] = new Error('تعذّر الاتصال بالخادم.');
    const user = show(<UserClinics userId="hala" />, { organizations: { read_all: true } });
    await screen.findByText('تعذّر عرض العيادات');
    // From here both reads succeed with nothing in them, so only now may the screen say that there
    // are no other memberships.
    delete answers[path];
    await user.click(screen.getByText('إعادة المحاولة'));
    await screen.findByText('لا عضويّات أخرى');
  },
);

it('says why an account can’t be changed before anything is typed', async () => {
  const onOpenLayer = vi.fn();
  // Only the name has a reason against changing it; null elsewhere means that nothing stands in
  // the way.
  const refusals = { name: 'لا يعمل هذا المستخدم في عياداتك وحدها.', waysIn: null, ban: null };
  const detail = { emailConfirmedAt: null, phoneConfirmedAt: null, hasCompletedOnboarding: true, refusals };
  const user = show(<UserActionsMenu user={{ ...hala, ...detail }} onOpenLayer={onOpenLayer} />, {
    users: { update: true },
    identifiers: { update: true },
  });
  const press = async (entry: string) => {
    await user.click(screen.getByTestId('user-actions-menu'));
    await user.click(await screen.findByTestId(`user-actions-menu-${entry}`));
  };
  await press('edit-name');
  // The second argument of the alert is its text.
  expect(vi.mocked(showAlert).mock.lastCall?.[1]).toBe(refusals.name);
  expect(onOpenLayer).not.toHaveBeenCalled();
  await press('set-phone');
  // Exactly one call in total, so the refused entry opened nothing later either.
  expect(onOpenLayer).toHaveBeenCalledExactlyOnceWith('phone');
});

describe('a new account', () => {
  // Waits for each button before pressing it, so one call can walk through several steps of the
  // wizard.
  const press = async (user: ReturnType<typeof show>, ...testIDs: string[]) => {
    for (const testID of testIDs) {
      // A button that takes another's place takes no press at first.
      vi.setSystemTime(Date.now() + 1000);
      await user.click(await screen.findByTestId(testID));
    }
  };
  const isTicked = (testID: string) => screen.getByTestId(testID).getAttribute('aria-checked') === 'true';
  // Gives back the real clock that press has moved.
  afterEach(() => void vi.useRealTimers());

  it('is created from a pasted message, and keeps all values when steps are left and entered again', async () => {
    const [onClose, onCreated] = [vi.fn(), vi.fn()];
    // Besides a phone number and an address, the message holds a name and a building number, which
    // must not be taken for a phone number.
    vi.mocked(readCopiedText).mockResolvedValue('د. سارة، بناء ١٢\n\u200e٠٩٤٤ ١٢٣ ٤٥٦\u200e\nSara@Clinic.test');
    const user = show(<CreateUserFormLayer isOpen onOpen={() => {}} onClose={onClose} onCreated={onCreated} />);
    await press(user, 'wizard-next');
    // Shown twice, since neither way to sign in has been chosen.
    expect(await screen.findAllByText('اختر بريدًا إلكترونيًّا أو رقم هاتف على الأقلّ')).toHaveLength(2);
    await press(user, 'paste-identity');
    await waitFor(() => expect(isTicked('create-user-has-phone')).toBe(true));
    await press(user, 'wizard-next');
    await user.type(await screen.findByTestId('create-user-first-name'), 'سارة');
    await user.type(screen.getByTestId('create-user-last-name'), 'النجّار');
    await press(user, 'wizard-next', 'org-mode-new');
    await user.type(screen.getByTestId('organization-name-input'), 'عيادة الأمن');
    // A new clinic starts with owner and doctor, so these presses clear doctor and tick admin. The
    // last one goes back to the clinic from the review.
    await press(user, 'wizard-next', 'role-doctor', 'role-admin', 'wizard-next', 'wizard-step-clinic');
    await user.clear(await screen.findByTestId('organization-name-input'));
    await user.type(screen.getByTestId('organization-name-input'), 'عيادة الأمل');
    await press(user, 'wizard-next');
    // Only the clinic's name was changed. Had the step set its preset again, doctor would be
    // ticked and admin not.
    await waitFor(() => expect([isTicked('role-admin'), isTicked('role-doctor')]).toEqual([true, false]));
    await press(user, 'wizard-next');

    // The first attempt fails at the second factor, and each later one passes it.
    requestStepUp.mockResolvedValueOnce(false).mockResolvedValue(true);
    answers['users.create'] = new Error('هذا البريد الإلكتروني مستخدم في حساب آخر.');
    await press(user, 'form-submit');
    await screen.findByText('لم يكتمل تأكيد الهوية، ولم يُنشأ المستخدم.');
    // The prepared error wasn't reached: nothing was sent without the second factor.
    expect(calls('users.create')).toEqual([]);
    await press(user, 'form-submit');
    await screen.findByText('هذا البريد الإلكتروني مستخدم في حساب آخر.');
    expect(screen.getByTestId('create-user-review-clinic').textContent).toContain('عيادة جديدة: عيادة الأمل');
    expect(onClose).not.toHaveBeenCalled();

    answers['users.create'] = { userId: 'sara' };
    await press(user, 'wizard-step-identity');
    await user.clear(await screen.findByTestId('create-user-email'));
    await user.type(screen.getByTestId('create-user-email'), 'sara.n@clinic.test');
    // The message was about the old address, so it has to go once that is edited.
    expect(screen.queryByText('هذا البريد الإلكتروني مستخدم في حساب آخر.')).toBeNull();
    // Four steps lead from the identity over name, clinic and roles to the review.
    await press(user, 'wizard-next', 'wizard-next', 'wizard-next', 'wizard-next', 'form-submit');
    await waitFor(() => expect(onCreated).toHaveBeenCalledWith('sara'));
    expect(onClose).toHaveBeenCalledOnce();
    // The pasted local number 0944 123 456 is sent as +963944123456, and the clinic has its
    // corrected name. The roles are those ticked before the detour.
    expect(calls('users.create').at(-1)).toEqual({
      email: 'sara.n@clinic.test',
      phone: '+963944123456',
      autoConfirmEmail: true,
      autoConfirmPhone: true,
      firstName: 'سارة',
      lastName: 'النجّار',
      organization: { kind: 'new', name: 'عيادة الأمل' },
      roles: ['owner', 'admin'],
    });
  });

  it('can use text that is pasted by hand, and tells clinics of the same name apart', async () => {
    // Reading the clipboard can be refused; the layer then offers a field to paste into.
    vi.mocked(readCopiedText).mockRejectedValue(new Error('NotAllowedError'));
    // Both clinics share name and owner, so only the city tells them apart.
    const hit = { id: 'amal', name: 'عيادة الأمل', ownerName: 'رنا الحلبي', city: 'حلب' };
    answers['organizations.search'] = { data: [hit, { ...hit, id: 'other', city: 'دمشق' }] };
    const user = show(<CreateUserFormLayer isOpen onOpen={() => {}} onClose={() => {}} />);
    await press(user, 'paste-identity');
    await user.click(await screen.findByTestId('pasted-text'));
    await user.paste('sara@clinic.test');
    // The field goes away by itself once its text has been used.
    await waitFor(() => expect(screen.queryByTestId('pasted-text')).toBeNull());
    await press(user, 'wizard-next');
    await user.type(await screen.findByTestId('create-user-first-name'), 'سارة');
    await user.type(screen.getByTestId('create-user-last-name'), 'النجّار');
    await press(user, 'wizard-next', 'org-mode-existing', 'organization-picker');
    await user.keyboard('الأمل');
    await user.click(await screen.findByText('عيادة الأمل · رنا الحلبي · حلب'));
    await press(user, 'wizard-next', 'role-assistant', 'wizard-next');
    // The review repeats owner and city, as the name alone would fit both clinics.
    expect((await screen.findByTestId('create-user-review-clinic')).textContent).toContain('رنا الحلبي · حلب');
  });
});
