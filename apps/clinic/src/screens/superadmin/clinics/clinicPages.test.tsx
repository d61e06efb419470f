/*
 * Tests the clinic directory, a clinic's page and the team search, from the screen down to the
 * calls that reach the server. Every tRPC procedure is replaced by `call`, which looks up its
 * reply in `answers` by a path such as "organizations.directory". A test sets the answers, renders
 * with a list of permissions, and checks both what is shown and what was asked. Changing an answer
 * halfway plays a change on the server, which the page sees at its next read.
 */
import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import type { ClinicMember, ClinicOperator, DirectoryClinic } from '@quorvelane/superadmin-db/answers';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook, screen, waitFor } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { queryClient } from '#/library/signedIn/queryClient';
import { router } from '#test/expo-router';
import { showConsole } from '#test/showConsole';
import { SuperadminDbProvider } from '../frame/SuperadminDbContext';
import { ClinicDetailContent } from './ClinicDetailContent';
import { ClinicDirectoryContent } from './ClinicDirectoryContent';
import { useClinicDirectory } from './clinicDirectory';
import { assignmentErrorAr } from './operators/clinicOperators';
import { TeamMembersContent } from './TeamMembersContent';

/**
 * Hoisted so that it exists when the factory of `vi.mock` below uses it.
 */
const { call } = vi.hoisted(() => ({ call: vi.fn<(path: string, input: unknown) => Promise<unknown>>() }));
// Two nested proxies build the path from the names that are read:
// `trpc.platform.teamMembers.listMembers` becomes "teamMembers.listMembers". New procedures
// therefore need no entry here.
vi.mock('#/library/api/trpc', () => {
  const procedure = (path: string) => {
    // Takes the input alone. A second argument, such as the abort signal of the directory, is
    // dropped and doesn't disturb the comparisons of calls.
    const run = (input: unknown) => call(path, input);
    return { query: run, mutate: run };
  };
  const family = (name: string) => new Proxy({}, { get: (_, key) => procedure(`${name}.${String(key)}`) });
  return { trpc: { platform: new Proxy({}, { get: (_, name) => family(String(name)) }) } };
});
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

/**
 * A value to return, an Error to throw, or a function that makes either of them from the input.
 */
type Answer = unknown | ((input: never) => unknown);
let answers: Record<string, Answer>;
/**
 * The inputs that a path was called with, oldest first.
 */
const calls = (path: string) => call.mock.calls.filter(([called]) => called === path).map(([, input]) => input);
/**
 * Has the shape of a refusal by tRPC, with the code under `data`. For "FORBIDDEN" the message is
 * "forbidden".
 */
const refused = (code: string) => Object.assign(new TRPCClientError(code.toLowerCase()), { data: { code } });

beforeEach(() => {
  answers = {};
  call.mockReset().mockImplementation(async (path, input) => {
    const answer = answers[path];
    const told = typeof answer === 'function' ? answer(input) : answer;
    if (told instanceof Error) throw told;
    // A path without an answer acts as an empty list, so a test sets only what matters to it.
    return told ?? { data: [] };
  });
});
afterEach(cleanup);

const ORG_ID = 'clinic';
const clinic: DirectoryClinic = {
  id: ORG_ID,
  name: 'عيادة النرجس',
  simulation: 'demo',
  owner: { name: 'هالة قبّاني' },
  onboardedBy: { name: 'هادي سالم' },
};
/**
 * Has neither owner nor creator, so its row must show the name and nothing else.
 */
const nameless: DirectoryClinic = { id: 'new', name: 'جديدة', simulation: 'other', owner: null, onboardedBy: null };
const operator = (userId: string, more: Partial<ClinicOperator> = {}): ClinicOperator => ({
  userId,
  name: userId,
  email: null,
  roles: ['superadmin_support'],
  ...more,
});
/**
 * Has no name, email or roles unless `more` gives them, which brings out the texts for absent
 * values.
 */
const member = (userId: string, more: Partial<ClinicMember> = {}): ClinicMember => ({
  membershipId: userId,
  userId,
  firstName: null,
  lastName: null,
  email: null,
  phone: null,
  roles: [],
  disabled: false,
  ...more,
});

const refresh = { onRefresh: async () => {}, isRefreshing: false };
/**
 * Writes permissions briefly: "team_members.read" becomes `{ on: 'team_members', action: 'read'
 * }`. The cast means that a misspelt key isn't caught by the types.
 */
const may = (...keys: `${string}.${string}`[]) =>
  keys.map((key) => {
    const [on, action] = key.split('.');
    return { on, action } as PlatformPermission;
  });
/**
 * Enough to open the pages, but without the rights to see all clinics, list them or search by
 * name, which `ALL` adds.
 */
const READ = may('organizations.read', 'users.read');
const ALL = [...READ, ...may('organizations.read_all', 'organizations.list', 'organizations.search_by_name')];
/**
 * Enters the text in one step, so no half-typed term can be searched on the way. The field is
 * cleared first, since pasting would add to what it holds.
 */
const paste = async (user: ReturnType<typeof showConsole>['user'], testID: string, text: string) => {
  const field = screen.getByTestId(testID);
  await user.clear(field);
  await user.click(field);
  await user.paste(text);
};

it('lists clinics with their owners, and opens them', async () => {
  answers['organizations.directory'] = { data: [clinic, nameless] };
  const push = vi.spyOn(router, 'push');
  const { user } = showConsole(<ClinicDirectoryContent refresh={refresh} />, { may: ALL });
  const row = await screen.findByTestId('directory-clinic-clinic');
  // `textContent` joins name, subtitle and badge without spaces. The badge at the end comes from
  // `simulation: 'demo'`.
  expect(row.textContent).toBe('عيادة النرجسالمالك: هالة قبّاني · أنشأها: هادي سالمعيادة عرض');
  expect(screen.getByTestId('directory-clinic-new').textContent).toBe('جديدة');
  await user.click(row);
  await waitFor(() => expect(push).toHaveBeenCalledWith('/settings/superadmin/clinics/clinic'));
});

it('doesn’t tell who created a clinic to operators who may not see all clinics', async () => {
  answers['organizations.directory'] = { data: [clinic] };
  showConsole(<ClinicDirectoryContent refresh={refresh} />, { may: READ });
  expect((await screen.findByTestId('directory-clinic-clinic')).textContent).not.toContain('أنشأها');
  screen.getByText('تظهر هنا العيادات التي يمكنك الاطّلاع عليها');
});

// This operator may see all clinics but not list them, so nothing is requested until there is a
// term that may be searched.
it('searches by a phone number pasted in Arabic digits, but not by names if the operator may not', async () => {
  const { user } = showConsole(<ClinicDirectoryContent refresh={refresh} />, {
    may: [...READ, ...may('organizations.read_all')],
  });
  expect((await screen.findByTestId('directory-search-required')).textContent).toContain('ابحث عن عيادة');
  await paste(user, 'directory-search-input', 'النرجس');
  await screen.findByText('لا يمكنك البحث بالاسم');
  // The name was refused on the screen, before any request.
  expect(calls('organizations.directory')).toEqual([]);
  // The number has Arabic digits and invisible direction marks around it, as copied text often
  // does. The server must get plain "0944 123 456".
  await paste(user, 'directory-search-input', '\u200e٠٩٤٤ ١٢٣ ٤٥٦\u200e');
  await screen.findByText('لا توجد عيادات تطابق بحثك');
  expect(calls('organizations.directory')).toEqual([{ term: '0944 123 456', limit: 50, offset: 0 }]);
});

it('does not show a list that could not be read as an empty one', async () => {
  answers['organizations.directory'] = refused('FORBIDDEN');
  answers['teamMembers.listClinics'] = refused('FORBIDDEN');
  const { user, show } = showConsole(<ClinicDirectoryContent refresh={refresh} />, {
    may: [...READ, ...may('team_members.list')],
  });
  await screen.findByText('تعذّر عرض العيادات');
  answers['organizations.directory'] = { data: [clinic] };
  await user.click(screen.getByText('إعادة المحاولة'));
  await screen.findByTestId('directory-clinic-clinic');
  // What was read stays when it can't be read again.
  answers['organizations.directory'] = refused('FORBIDDEN');
  // The keys of paged lists begin with "pagination", so this reads the directory again.
  await act(() => queryClient.refetchQueries({ queryKey: ['pagination'] }));
  // The refused read, the retry by button and the refetch. The count proves that the last one took
  // place, so the row below was kept in spite of a refusal.
  expect(calls('organizations.directory')).toHaveLength(3);
  screen.getByTestId('directory-clinic-clinic');
  // With `team_members.list` and no term, this screen asks for its whole list, which is refused
  // too.
  show(<TeamMembersContent refresh={refresh} />);
  await screen.findByText('تعذّر عرض العيادات');
});

// A page holds 50. With 49 clinics the first page is short and ends the list. With 100, the pages
// at 0 and 50 are both full, so a third request at 100 is needed to find that nothing follows.
it.each([
  [49, [0]],
  [100, [0, 50, 100]],
])('reads %i clinics page by page, from %j on', async (count, offsets) => {
  const many = Array.from({ length: count }, (_, index) => ({ ...clinic, id: String(index) }));
  answers['organizations.directory'] = ({ offset, limit }: { offset: number; limit: number }) => ({
    data: many.slice(offset, offset + limit),
  });
  // The query client is shared with the other tests, whose cached pages could otherwise answer
  // here.
  queryClient.clear();
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  // Blanks are trimmed away, so the inputs expected below have no `term`.
  const { result } = renderHook(() => useClinicDirectory('  '), { wrapper });
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  // The first page is already loaded, so this asks once more than there are pages left. The extra
  // call must not send a request.
  for (const _ of offsets) await act(() => result.current.fetchNextPage());
  await waitFor(() => expect(result.current.items).toHaveLength(count));
  expect(calls('organizations.directory')).toEqual(offsets.map((offset) => ({ limit: 50, offset })));
});

/**
 * Shows a clinic's page with default answers. `??=` leaves alone what a test has set before the
 * call.
 */
const showClinic = (permissions: readonly PlatformPermission[]) => {
  answers['organizations.directory'] ??= { data: [clinic] };
  answers['organizations.list'] ??= {
    data: [{ id: ORG_ID, name: clinic.name, created_at: new Date('2026-10-03'), owner_user_id: 'هالة' }],
  };
  answers['clinicAssignments.forClinic'] ??= {
    assigned: [operator('هادي', { name: null, email: 'hadi@quorvelane.test' })],
    available: [operator('رنا', { roles: ['superadmin_reseller', 'superadmin_support'] }), operator('سامر')],
  };
  answers['teamMembers.listMembers'] ??= {
    data: [member('anas', { lastName: 'الزعبي', roles: ['doctor'] }), member('nobody', { disabled: true })],
  };
  const page = (
    <SuperadminDbProvider>
      <ClinicDetailContent orgId={ORG_ID} />
    </SuperadminDbProvider>
  );
  return showConsole(page, { may: permissions, stepUp });
};
/**
 * Confirms the second factor unless a test says otherwise. It is read when `showClinic` runs,
 * after the module has loaded, so it may be declared below it.
 */
const stepUp = vi.fn(async () => true);

it('hides a clinic once the operator may no longer see it, also while its page is open', async () => {
  const { user } = showClinic([...READ, ...may('team_members.read')]);
  // With only a last name, that name stands alone. The next member has no name or role, and gets a
  // text for each.
  expect((await screen.findByTestId('clinic-member-anas')).textContent).toBe('الزعبيطبيب');
  expect(screen.getByTestId('clinic-member-nobody').textContent).toBe('بلا اسممعطّلةبلا دور');
  expect(screen.getByTestId('clinic-operator-هادي').textContent).toBe('hadi@quorvelane.testدعم فنّي');
  // Without the right to assign, the page offers neither of these controls.
  for (const absent of ['clinic-assign-operator', 'clinic-operator-unassign-هادي']) {
    expect(screen.queryByTestId(absent)).toBeNull();
  }
  expect(screen.queryByText('أنشأها')).toBeNull();
  const push = vi.spyOn(router, 'push');
  await user.click(screen.getByTestId('clinic-member-anas'));
  await waitFor(() => expect(push).toHaveBeenCalledWith('/settings/superadmin/users/anas'));

  // Plays the end of the operator's access: the directory no longer finds the clinic, and the
  // other reads are refused.
  answers['organizations.directory'] = { data: [] };
  for (const path of ['clinicAssignments.forClinic', 'teamMembers.listMembers']) answers[path] = refused('FORBIDDEN');
  // Reads all queries of the open page again by the shared start of their keys. The members are
  // still cached, and must disappear along with the clinic.
  await act(() => queryClient.refetchQueries({ queryKey: ['platform'] }));
  await screen.findByText('لا يمكن الاطّلاع على هذه العيادة');
  expect(screen.queryByTestId('clinic-member-anas')).toBeNull();
});

it('assigns an operator after a second factor, and begins anew at the next opening', async () => {
  const { user } = showClinic([...ALL, ...may('organizations.assign')]);
  await user.click(await screen.findByTestId('clinic-assign-operator'));
  expect(screen.getByTestId('assign-operator-رنا').textContent).toBe('رنا — موزّع، دعم فنّي');
  const reason = () => screen.getByTestId<HTMLTextAreaElement>('assign-operator-reason');
  const submit = () => user.click(screen.getByTestId('form-submit'));
  // Refused as a reason although it isn't blank. The text typed next is added to it, and the whole
  // is sent without its outer spaces as "لا بدّ منه".
  await user.type(reason(), ' لا ');
  await submit();
  await screen.findByText('اكتب سبب التكليف');
  await user.type(reason(), 'بدّ منه ');
  await user.click(screen.getByTestId('assign-operator-سامر'));
  // Holds for one call; the submits after it are confirmed again.
  stepUp.mockResolvedValueOnce(false);
  await submit();
  await screen.findByText('لم يكتمل تأكيد الهوية، ولم يُنفَّذ الإجراء.');
  // Without a confirmed identity nothing may reach the server.
  expect(calls('clinicAssignments.assign')).toEqual([]);

  // The server's code must appear as an Arabic sentence, and the form stays open so that it can be
  // sent again.
  answers['clinicAssignments.assign'] = new Error('operator_not_platform_admin');
  await submit();
  await screen.findByText('هذا الحساب ليس من مشرفي المنصّة.');
  answers['clinicAssignments.assign'] = {};
  // Counted before the successful submit, to prove afterwards that the operators were read again.
  const asked = calls('clinicAssignments.forClinic').length;
  await submit();
  await waitFor(() => expect(screen.queryByTestId('assign-operator-reason')).toBeNull());
  expect(calls('clinicAssignments.assign').at(-1)).toEqual({
    organizationId: ORG_ID,
    operatorId: 'سامر',
    reason: 'لا بدّ منه',
  });
  await waitFor(() => expect(calls('clinicAssignments.forClinic').length).toBeGreaterThan(asked));

  // The form starts over with an empty reason and the first available operator, not with سامر, who
  // was chosen last.
  await user.click(screen.getByTestId('clinic-assign-operator'));
  expect(reason().value).toBe('');
  expect(screen.getByTestId('assign-operator-رنا').getAttribute('aria-checked')).toBe('true');
});

it('ends an assignment with a reason, and reads again what somebody else has ended', async () => {
  const { user } = showClinic([...ALL, ...may('organizations.assign')]);
  await user.click(await screen.findByTestId('clinic-operator-unassign-هادي'));
  await screen.findAllByText('إلغاء تكليف hadi@quorvelane.test');
  await user.type(screen.getByTestId('unassign-operator-reason'), 'انتهت المتابعة');
  // Somebody else was faster: the request fails, and the next read finds nobody assigned. The row
  // must go even though this request didn't succeed.
  answers['clinicAssignments.unassign'] = new Error('assignment_not_found');
  answers['clinicAssignments.forClinic'] = { assigned: [], available: [] };
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('لم يعد هذا المشرف مكلّفًا بالعيادة.');
  expect(calls('clinicAssignments.unassign')).toEqual([
    { organizationId: ORG_ID, operatorId: 'هادي', reason: 'انتهت المتابعة' },
  ]);
  await waitFor(() => expect(screen.queryByTestId('clinic-operator-هادي')).toBeNull());
});

// Known codes and the plain text of a refusal are translated, a message in Arabic is shown as it
// is, and the bare "forbidden" gets the fallback that the caller passes.
it.each([
  [new Error('assignment_not_found'), 'لم يعد هذا المشرف مكلّفًا بالعيادة.'],
  ['User is not allowed to do this', 'ليس لديك صلاحية لتنفيذ هذا الإجراء.'],
  [new Error('forbidden'), 'تعذّر التكليف'],
  [new Error('لم تعد هذه العيادة موجودة.'), 'لم تعد هذه العيادة موجودة.'],
])('explains the refusal "%s"', (error, shown) => {
  expect(assignmentErrorAr(error, 'تعذّر التكليف')).toBe(shown);
});

// The operator may search clinics by name but not users. That isn't enough for a search by name,
// as it takes both rights.
it('finds a team by what the operator may search for', async () => {
  const found = { orgId: ORG_ID, name: 'عيادة الأمل', ownerName: 'رنا', city: 'حمص' };
  answers['teamMembers.searchClinics'] = { data: [found] };
  const { user } = showConsole(<TeamMembersContent refresh={refresh} />, {
    may: may('team_members.read', 'organizations.search_by_name'),
  });
  await screen.findByText('ابدأ بالكتابة للبحث عن عيادة');
  await paste(user, 'clinic-search-input', 'الأمل');
  await screen.findByText('لا يمكن البحث بالاسم');
  // Covers the list as well as the search, since this operator has no right to list either.
  expect(call).not.toHaveBeenCalled();
  await paste(user, 'clinic-search-input', ' Rana@clinic.sy ');
  const row = await screen.findByTestId('clinic-row-clinic');
  expect(row.textContent).toBe('عيادة الأملإدارة أعضاء الفريق · رنا · حمص');
  // The term is trimmed, but its capital letter is kept.
  expect(calls('teamMembers.searchClinics')).toEqual([{ term: 'Rana@clinic.sy' }]);
  await user.click(row);
  await screen.findAllByText('أعضاء "عيادة الأمل"');
  expect(calls('teamMembers.listMembers')).toEqual([{ orgId: ORG_ID }]);
});
