import type { ResourceMap } from '@quorvelane/domain/permissions';
import type { UserSummary } from '@quorvelane/superadmin-db/answers';
import type { UserMembershipDto } from '@quorvelane/superadmin-db/tables';
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '../../../../test/windowMetrics';
import { StepUpProvider } from '../../../components/permissions/stepUp';
import { LocaleProvider } from '../../../library/locale/LocaleProvider';
import { PlatformPermissionCheckerProvider } from '../../../library/permissions/platformPermissionChecker';
import { queryClient } from '../../../library/signedIn/queryClient';
import { isMouseDrivenUi$ } from '../../../library/theme/scaling';
import { SuperadminDbProvider } from '../frame/SuperadminDbContext';
import { AssignToOrganizationFormLayer } from './edit/AssignToOrganizationFormLayer';
import { ChangeEmailFormLayer } from './edit/ChangeEmailFormLayer';
import { UserClinics } from './UserClinics';
import { UsersSearch } from './UsersSearch';

const { call } = vi.hoisted(() => ({ call: vi.fn<(path: string, input: unknown) => Promise<unknown>>() }));
vi.mock('../../../library/api/trpc', () => {
  const procedure = (path: string) => {
    const run = (input: unknown) => call(path, input);
    return { query: run, mutate: run };
  };
  const family = (name: string) => new Proxy({}, { get: (_, key) => procedure(`${name}.${String(key)}`) });
  return { trpc: { platform: new Proxy({}, { get: (_, name) => family(String(name)) }) } };
});
vi.mock('@legendapp/list/react-native', () => import('../../../../test/legendList'));
vi.mock('../frame/SuperadminScreen', () => ({
  SuperadminScreen: ({ children }: { children: ReactNode }) => children,
}));

const answers: Record<string, unknown> = {};
const requestStepUp = vi.fn<() => Promise<boolean>>();
const calls = (path: string) => call.mock.calls.filter(([called]) => called === path).map(([, input]) => input);

beforeEach(() => {
  isMouseDrivenUi$.set(true);
  call.mockReset().mockImplementation(async (path) => {
    const answer = answers[path];
    if (answer instanceof Error) throw answer;
    return answer ?? { data: [] };
  });
  requestStepUp.mockReset();
});
afterEach(() => {
  cleanup();
  queryClient.clear();
  for (const path of Object.keys(answers)) delete answers[path];
});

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

it('searches for a number as our pages write it, and never by name for an operator who may not', async () => {
  answers['users.search'] = { data: [hala] };
  const user = show(<UsersSearch />, { users: { read: true } });
  const field = screen.getByTestId('users-search');
  await user.click(field);
  await user.paste('\u200e٠٩٤٤ ١٢٣ ٤٥٦\u200e');
  await screen.findByTestId('user-row-hala');
  expect(calls('users.search')).toEqual([{ term: '0944 123 456' }]);

  await user.clear(field);
  await user.type(field, 'هالة');
  await screen.findByText('تابع الكتابة للبحث');
  expect(screen.queryByTestId('user-row-hala')).toBeNull();
  expect(calls('users.search')).toHaveLength(1);
});

it('changes nothing without the second factor, and says what the server has against it', async () => {
  const onClose = vi.fn();
  const user = show(<ChangeEmailFormLayer userId="hala" initialEmail="" isOpen onClose={onClose} />);
  await user.type(screen.getByTestId('email-input'), ' Hala@Example.com');
  requestStepUp.mockResolvedValue(false);
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('لم يكتمل تأكيد الهوية، ولم يُغيَّر البريد الإلكتروني.');
  expect(call).not.toHaveBeenCalled();

  requestStepUp.mockResolvedValue(true);
  answers['users.changeEmail'] = new Error('هذا العنوان لحساب آخر.');
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('هذا العنوان لحساب آخر.');
  expect(onClose).not.toHaveBeenCalled();

  delete answers['users.changeEmail'];
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(calls('users.changeEmail').at(-1)).toEqual({ userId: 'hala', email: 'hala@example.com', autoConfirm: true });
});

it('makes whoever gets a new clinic its owner, and nobody the owner of one that there is', async () => {
  const user = show(<AssignToOrganizationFormLayer userId="hala" isOpen onClose={() => {}} />);
  const ticked = () =>
    ['owner', 'admin', 'doctor', 'assistant'].filter(
      (role) => screen.getByTestId(`role-${role}`).getAttribute('aria-checked') === 'true',
    );
  await user.click(screen.getByTestId('org-mode-new'));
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
  await user.click(screen.getByTestId('org-mode-existing'));
  await waitFor(() => expect(ticked()).toEqual([]));
});

it('lists a clinic of several owners also with those whom it does not name', async () => {
  const place = (id: string, clinic: string): UserMembershipDto => ({
    id,
    user_id: 'hala',
    organization_id: clinic,
    organization_name: clinic,
    roles: ['owner'],
    disabled_at: null,
    created_at: new Date(),
  });
  answers['organizations.list'] = {
    data: [{ id: 'own', name: 'own', created_at: new Date(), owner_user_id: 'hala' }],
  };
  answers['users.memberships'] = { data: [place('first', 'own'), place('second', 'shared')] };
  answers['organizations.activeBans'] = { data: [{ organizationId: 'own' }] };
  show(<UserClinics userId="hala" />, { team_members: { update: true }, organizations: { read_all: true } });
  await screen.findByTestId('owned-clinic-row-own');
  await screen.findByText('محظورة');
  expect(screen.queryByTestId('membership-row-first')).toBeNull();
  screen.getByTestId('membership-row-second');
  // Owners are not switched off.
  expect(screen.queryByTestId('membership-menu-second')).toBeNull();
});

it.each(['users.memberships', 'organizations.list'])(
  'takes clinics that could not be read for unknown, not for none (%s)',
  async (path) => {
    queryClient.setQueryDefaults(['superadmin'], { retry: false });
    answers[path] = new Error('تعذّر الاتصال بالخادم.');
    const user = show(<UserClinics userId="hala" />, { organizations: { read_all: true } });
    await screen.findByText('تعذّر عرض العيادات');
    delete answers[path];
    await user.click(screen.getByText('إعادة المحاولة'));
    await screen.findByText('لا عضويّات أخرى');
  },
);
