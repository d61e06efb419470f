/*
 * Drives the whole clone workspace as an operator would, with the tRPC client replaced by the four
 * mocks in server. A test renders it with showConsole, then clicks and types, and checks both the
 * screen and the calls that reached the mocks. beforeEach restores the default answers, so a test
 * changes only those it needs, before the step that makes the request. The label for the number of
 * chosen clinics is checked apart, without rendering.
 */
import type { ClonableOrganization, CloneJob } from '@quorvelane/superadmin-db/clones';
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showConsole } from '#test/showConsole';
import { CloneWorkspace } from './CloneWorkspace';
import { CLONE_COPY, CLONE_STAGE_LABELS, selectedClinicsLabel } from './cloneTexts';

/**
 * Hoisted because vi.mock is moved above the imports, where an ordinary constant would not be
 * initialised yet.
 */
const server = vi.hoisted(() => ({ clonable: vi.fn(), status: vi.fn(), start: vi.fn(), cleanup: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    platform: {
      clone: {
        clonableOrganizations: { query: server.clonable },
        status: { query: server.status },
        start: { mutate: server.start },
        cleanup: { mutate: server.cleanup },
      },
    },
  },
}));
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

it.each([
  [0, 'لم تختر أي عيادة بعد'],
  [1, 'عيادة واحدة مختارة'],
  [2, 'عيادتان مختارتان'],
  [10, '10 عيادات مختارة'],
  [11, '11 عيادة مختارة'],
])('counts %i chosen clinics in correct Arabic', (count, text) => {
  expect(selectedClinicsLabel(count, String)).toBe(text);
});

const clinic = (id: string): ClonableOrganization => ({
  id,
  name: `عيادة ${id}`,
  patientCount: 120,
  memberCount: 4,
  sizeEstimateBytes: 1024 * 1024,
});
const job = (more: Partial<CloneJob>): CloneJob => ({
  status: 'running',
  stage: 'reading',
  progress: 0.4,
  accounts: [],
  expiresAt: null,
  error: null,
  ...more,
});
const CREATE = { on: 'demo_accounts', action: 'create' } as const;

beforeEach(() => {
  // Clears calls and answers left by the previous test; the answers below then replace this
  // default, except for cleanup, which keeps resolving to undefined.
  for (const call of Object.values(server)) call.mockReset().mockResolvedValue(undefined);
  // Six clinics without a search are one more than can be chosen; a search finds only ز, which the
  // first list lacks.
  server.clonable.mockImplementation(async ({ search }: { search: string }) => ({
    data: (search ? ['ز'] : ['أ', 'ب', 'ج', 'د', 'هـ', 'و']).map(clinic),
  }));
  server.start.mockResolvedValue({ jobId: 'job' });
  server.status.mockResolvedValue(job({}));
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const pass = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

it('keeps what was chosen over searches, and takes no sixth clinic', async () => {
  const { user } = showConsole(<CloneWorkspace canCreate />, { may: [CREATE] });
  const row = (id: string) => screen.findByTestId(`clone-clinic-${id}`);
  for (const id of ['أ', 'ب', 'ج', 'د', 'هـ']) await user.click(await row(id));
  await user.click(await row('و'));
  await screen.findByText(CLONE_COPY.organizations.overCap);
  expect((await row('و')).getAttribute('aria-checked')).toBe('false');
  // Frees a place, so that ز can be taken from the search results while the other four stay chosen
  // outside them.
  await user.click(await row('أ'));
  await user.type(screen.getByTestId('clone-search'), 'ز');
  await user.click(await row('ز'));
  // Five clinics of 120 patients and 4 members each give 600 and 20, so the four that the search
  // doesn't return are still counted.
  expect(screen.getByTestId('clone-review').textContent).toMatch(/عدد المرضى600عدد الأعضاء20/);

  // Four characters are typed, but trimming leaves two, which is too short. The text typed later
  // is appended to these.
  await user.type(screen.getByTestId('clone-reason'), ' لا ');
  await user.click(screen.getByTestId('clone-start'));
  await screen.findByText(CLONE_COPY.reason.tooShort);
  expect(server.start).not.toHaveBeenCalled();
  await user.type(screen.getByTestId('clone-reason'), 'عرض ');
  await user.click(screen.getByTestId('clone-start'));
  // Comparing all calls also proves that there was just one. The ids follow the order of choice,
  // with أ gone and ز last.
  await waitFor(() =>
    expect(server.start.mock.calls).toEqual([[{ organizationIds: ['ب', 'ج', 'د', 'هـ', 'ز'], reason: 'لا عرض' }]]),
  );
});

it('says that no clinic was found only once the server has answered', async () => {
  const { user } = showConsole(<CloneWorkspace canCreate />, { may: [CREATE] });
  await screen.findByTestId('clone-clinic-أ');
  server.clonable.mockResolvedValue({ data: [] });
  await user.type(screen.getByTestId('clone-search'), 'س');
  await screen.findByText(CLONE_COPY.organizations.noResults);
  // Never settles, so the empty answer to the previous search is all there is to show, and it must
  // not be taken for the answer to this one.
  server.clonable.mockReturnValue(new Promise(() => {}));
  await user.type(screen.getByTestId('clone-search'), 'ن');
  await waitFor(() => expect(screen.queryByText(CLONE_COPY.organizations.noResults)).toBeNull());
});

it('starts nothing without the second factor', async () => {
  const { user } = showConsole(<CloneWorkspace canCreate />, { may: [CREATE], stepUp: async () => false });
  await user.click(await screen.findByTestId('clone-clinic-أ'));
  await user.type(screen.getByTestId('clone-reason'), 'عرض');
  await user.click(screen.getByTestId('clone-start'));
  await screen.findByText('لم يكتمل تأكيد الهوية، ولم تبدأ عملية الاستنساخ.');
  expect(server.start).not.toHaveBeenCalled();
});

it('follows a copy until it is ready, and again until it is deleted', async () => {
  // The fake clock also runs along with real time, since waiting for elements would otherwise
  // depend on timers that nobody advances; pass then skips the polling intervals.
  vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 1 });
  const { user } = showConsole(<CloneWorkspace canCreate />, { may: [CREATE] });
  await user.click(await screen.findByTestId('clone-clinic-أ'));
  await user.type(screen.getByTestId('clone-reason'), 'عرض');
  await user.click(screen.getByTestId('clone-start'));
  await screen.findByText(CLONE_STAGE_LABELS.reading);
  expect(screen.queryByTestId('clone-start')).toBeNull();
  // A copy can be deleted while it is still being made, as when it is of the wrong clinic.
  screen.getByTestId('clone-cleanup');

  server.status.mockResolvedValue(job({ status: 'succeeded', accounts: [{ email: 'op+1@x.test', type: 'doctor' }] }));
  await pass(2000);
  await screen.findByText('op+1@x.test');
  // The form is emptied once the copy has succeeded.
  await screen.findByText(selectedClinicsLabel(0, String));
  const asked = server.status.mock.calls.length;
  await pass(6000);
  // Three more polling intervals bring no request, since succeeded is final.
  expect(server.status).toHaveBeenCalledTimes(asked);

  await user.click(screen.getByTestId('clone-cleanup'));
  await user.type(await screen.findByTestId('clone-cleanup-reason'), 'انتهى العرض');
  // Polling has stopped by now, so this answer is fetched only if the deletion makes the query ask
  // again.
  server.status.mockResolvedValue(job({ status: 'cleaning_up', progress: null }));
  await user.click(screen.getByText(CLONE_COPY.cleanup.confirm));
  await screen.findByText('جارٍ الحذف…');
  expect(server.cleanup.mock.calls).toEqual([[{ jobId: 'job', reason: 'انتهى العرض' }]]);
  server.status.mockResolvedValue(job({ status: 'cleaned' }));
  await pass(2000);
  await screen.findByText('حُذفت النسخة');
});

it('tells why a copy failed, and keeps what was entered', async () => {
  const { user } = showConsole(<CloneWorkspace canCreate />, { may: [CREATE] });
  server.status.mockResolvedValue(job({ status: 'failed', error: 'العيادة حُذفت في هذه الأثناء.' }));
  await user.click(await screen.findByTestId('clone-clinic-أ'));
  await user.type(screen.getByTestId('clone-reason'), 'عرض');
  await user.click(screen.getByTestId('clone-start'));
  await screen.findByText('العيادة حُذفت في هذه الأثناء.');
  // Unlike success, failure leaves the form filled for another attempt.
  expect(screen.getByTestId<HTMLTextAreaElement>('clone-reason').value).toBe('عرض');
});
