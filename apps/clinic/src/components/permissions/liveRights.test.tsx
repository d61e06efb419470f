/*
 * Runs the protected controls against a real test database, with the actual permission providers
 * around them, to show that they follow changes of rights, connectivity, record state and second
 * factor. Each test starts from a fresh database in which Sami is a doctor with three granted
 * permissions and Rana an owner. `show` mounts the controls, and the tests then press them or
 * change the state underneath. The forced offline mode, the pointer mode and the queue of
 * questions are global, so they are reset after each test.
 */
import { ObservableHint } from '@legendapp/state';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { questions$ } from '#/device/alert/questions';
import { SystemProvider } from '#/library/data/liveQueries';
import { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { system$ } from '#/library/data/system';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { AbilityReadOnlyScope } from '#/library/permissions/abilityChecker';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestDatabase } from '#test/openTestDatabase';
import { ButtonText } from '../Button';
import { ResponsiveLayer } from '../layers/ResponsiveLayer';
import { Text } from '../Text';
import { PermissionProviders } from './PermissionProviders';
import { ProtectedButton } from './ProtectedButton';
import { ProtectedScreen } from './ProtectedScreen';
import { StepUpProvider } from './stepUp';

/**
 * Vitest moves `vi.mock` above the imports, so the object that a factory refers to must be hoisted
 * too.
 */
const device = vi.hoisted(() => ({ database: undefined as unknown }));
vi.mock('#/device/database', () => ({
  canKeepDatabases: async () => true,
  // Reads the field at the time of the call, so each test's system gets the database that its own
  // setup has just stored.
  createDatabase: () => device.database,
  protectDatabases: async () => {},
}));
vi.mock('#/library/data/system', async () => {
  // Imported here because the hoisted factory can't rely on the file's static imports.
  const { observable } = await import('@legendapp/state');
  return { system$: observable(null) };
});

let system: PowerSyncSystem;
const clinic = { organization_id: 'clinic' };

beforeEach(async () => {
  const { powersync } = await openTestDatabase();
  device.database = Object.assign(powersync, {
    // Nothing connects to a server, and the first sync stays pending for good: the rows inserted
    // below are all the data there is.
    connect: async () => {},
    waitForFirstSync: () => new Promise(() => {}),
  });
  const config = { powersyncUrl: '', supabaseUrl: '', isResumableUploadSupported: true, supabase: {} as never };
  system = new PowerSyncSystem(config, 'sami');
  await system.init();
  const { db } = system;
  // One id serves as row id and as user id, and the roles are stored as JSON text, such as
  // ["doctor"].
  const member = (id: string, role: string) => ({ id, user_id: id, ...clinic, roles: JSON.stringify([role]) });
  await db
    .insertInto('organizations')
    .values({ id: 'clinic', name: 'عيادة' } as never)
    .execute();
  await db
    .insertInto('user_organization_associations')
    .values([member('sami', 'doctor'), member('rana', 'owner')] as never)
    .execute();
  await db
    .insertInto('user_profiles')
    .values({ id: 'p', user_id: 'rana', first_name: 'رنا', last_name: 'الحلبي' } as never)
    .execute();
  // "patients.add" becomes resource "patients" and action "add", and the whole string is the row's
  // id, by which `takeAway` deletes it. No row grants adding wallets, so the tests for wallets
  // begin with a refusal.
  const grants = ['patients.add', 'team_members.read', 'org_backups.read'].map((id) => {
    const [resource, action] = id.split('.');
    return { id, user_id: 'sami', ...clinic, resource, action };
  });
  await db
    .insertInto('resolved_permissions')
    .values(grants as never)
    .execute();
  // Set last, when the rows exist. The opaque hint keeps Legend-State from tracking the inside of
  // the system object.
  system$.set(ObservableHint.opaque(system));
});
afterEach(async () => {
  // Unmounts first, so that no mounted component still queries the database when it is closed.
  cleanup();
  isOfflineModeForced$.set(false);
  isMouseDrivenUi$.set(false);
  questions$.set([]);
  await system.close();
});

/**
 * The asynchronous `act` also lets updates from promises settle. User and clinic stand outside
 * `PermissionProviders`, which needs both.
 */
const show = async (children: React.ReactNode) => {
  await act(async () => {
    render(
      <LocaleProvider locale="ar-SY">
        <SystemProvider>
          <UserProvider value={{ userId: 'sami' } as UserContextValue}>
            <OrganizationProvider value={{ organizationId: 'clinic' } as OrganizationContextValue}>
              <PermissionProviders>{children}</PermissionProviders>
            </OrganizationProvider>
          </UserProvider>
        </SystemProvider>
      </LocaleProvider>,
    );
  });
};
const takeAway = (permission: string) =>
  act(async () => {
    // Deletes the stored grant itself, so the change reaches the controls through the live queries
    // and not through new props.
    await system.db.deleteFrom('resolved_permissions').where('id', '=', permission).execute();
  });
/**
 * Throws if there isn't exactly one button of that name, so a missing button can't pass as an
 * enabled one.
 */
const isDisabled = (name: string) => screen.getByRole('button', { name }).getAttribute('aria-disabled') === 'true';

const add = { on: 'patients', action: 'add' };

it('changes the controls of an open screen when a right is taken away', async () => {
  // On a touch screen, the button would stay enabled, and a press would say why.
  isMouseDrivenUi$.set(true);
  const press = vi.fn();
  await show(
    <>
      <ProtectedButton ability={add} onPress={press}>
        <ButtonText>إضافة</ButtonText>
      </ProtectedButton>
      <ProtectedScreen ability={add}>
        <Text>نموذج</Text>
      </ProtectedScreen>
    </>,
  );
  // Waits for the text, since the rights come from the database asynchronously.
  fireEvent.click(await screen.findByText('إضافة'));
  expect(press).toHaveBeenCalledOnce();
  expect(screen.queryByText('نموذج')).toBeTruthy();

  await takeAway('patients.add');
  // The live query reports the deletion some time later, so the state is polled.
  await waitFor(() => expect(isDisabled('إضافة')).toBe(true));
  fireEvent.click(screen.getByText('إضافة'));
  // Still the one call from before: the second press did nothing.
  expect(press).toHaveBeenCalledOnce();
  expect(screen.queryByText('نموذج')).toBeNull();
  expect(screen.getByText('ليس لديك صلاحية لتنفيذ هذا الإجراء. تواصل مع المالك.')).toBeTruthy();
});

it('lists the members who can grant a right', async () => {
  await show(
    <ProtectedButton ability={{ on: 'wallets', action: 'add' }} effect="explain">
      <ButtonText>محفظة جديدة</ButtonText>
    </ProtectedButton>,
  );
  // The help's body is loaded by a dynamic import, so its content is awaited below rather than
  // expected at once.
  await act(async () => {
    fireEvent.click(await screen.findByText('محفظة جديدة'));
  });
  expect(await screen.findByText('رنا الحلبي')).toBeTruthy();
  expect(screen.getByText('اطلب هذه الصلاحية من أحد مالكي العيادة:')).toBeTruthy();
  expect(screen.getByText('المالك')).toBeTruthy();
  // Only Rana is listed; Sami is a member too, but as a doctor he can't grant the right.
  expect(screen.getAllByTestId('permission-help-person')).toHaveLength(1);
});

it('refuses without a network what only the server can do', async () => {
  await show(
    <ProtectedButton ability={{ on: 'scheduled_backups', action: 'run' }} effect="deny">
      <ButtonText>نسخة الآن</ButtonText>
    </ProtectedButton>,
  );
  fireEvent.click(await screen.findByText('نسخة الآن'));
  // While online the press is allowed and raises no alert, which proves that the refusal below
  // comes from the missing network alone.
  expect(questions$.peek()).toEqual([]);
  act(() => isOfflineModeForced$.set(true));
  fireEvent.click(screen.getByText('نسخة الآن'));
  // Matching an array also checks its length, so exactly one question was asked.
  expect(questions$.peek()).toMatchObject([{ title: 'أنت غير متصل بالإنترنت' }]);
});

// Sami does hold the right to add patients, so only the scope can hide the button. It wins over
// the chosen "deny", because `resolveEffect` looks at the record's state before the caller's
// choice.
it('hides what cannot be done with an archived record, also in the layers that its page opens', async () => {
  await show(
    <AbilityReadOnlyScope scope={{ code: 'patient_archived' }}>
      <ResponsiveLayer isOpen title="المريض" isBottomAnchorAllowed={false}>
        <ProtectedButton ability={add} effect="deny">
          <ButtonText>إضافة</ButtonText>
        </ProtectedButton>
        <Text>الاسم</Text>
      </ResponsiveLayer>
    </AbilityReadOnlyScope>,
  );
  // Without waiting for its neighbour, the missing button would prove nothing: the layer might not
  // have rendered yet.
  await screen.findByText('الاسم');
  expect(screen.queryByText('إضافة')).toBeNull();
});

it('asks for the second factor first, and acts only once it was given', async () => {
  // The first request for the factor resolves to false, as if it had not been given.
  const [press, request] = [vi.fn(), vi.fn(async () => false)];
  await show(
    <StepUpProvider request={request}>
      <ProtectedButton ability={{ on: 'wallets', action: 'add' }} effect="step-up" onPress={press}>
        <ButtonText>محفظة جديدة</ButtonText>
      </ProtectedButton>
    </StepUpProvider>,
  );
  const button = await screen.findByText('محفظة جديدة');
  // The asynchronous `act` lets the answer arrive, so the check that `press` wasn't called is made
  // after the refusal and not before it.
  await act(async () => void fireEvent.click(button));
  expect(request).toHaveBeenCalledOnce();
  expect(press).not.toHaveBeenCalled();
  // From here on the factor counts as given, and the same button now runs the action once.
  request.mockResolvedValue(true);
  await act(async () => void fireEvent.click(button));
  expect(press).toHaveBeenCalledOnce();
});
