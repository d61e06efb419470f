/*
 * Shows two pages at once, each with its own `UserProviders`, over a local test database, and
 * checks that a clinic chosen on the front page is also opened on the one beneath. `pageInFront$`
 * decides which page has the focus, and `PageName` tells each tree which page it is. Each button
 * shows the clinic and its rights, and chooses the new clinic when pressed.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen } from '@testing-library/react';
import { createContext, useContext } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { PermissionProviderBridge } from '../permissions/PermissionProviderBridge';
import { usePermissionChecker } from '../permissions/permissionChecker';
import { type AuthSession, session$ } from '../session/state';
import { useNullableOrganization } from './organizationContext';
import { UserProviders } from './UserProviders';

const pageInFront$ = observable('patients');
const PageName = createContext('');
// Only the focus is replaced; the rest of the router stays real. As the hook reads `PageName`,
// each page gets its own answer.
vi.mock('expo-router', async (load) => ({
  ...(await load<object>()),
  useIsFocused: () => useValue(pageInFront$) === useContext(PageName),
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
afterEach(async () => {
  await clinic.close();
  session$.set(undefined);
});

function OpenClinic() {
  const { organizationId, setSelectedOrganizationId } = useNullableOrganization();
  const rights = usePermissionChecker()?.list() ?? [];
  // A single right gives "yasmin: patients"; further ones would follow after commas.
  const shown = `${organizationId}: ${rights.map(({ on }) => on)}`;
  return (
    <button type="button" aria-label={useContext(PageName)} onClick={() => setSelectedOrganizationId('noor')}>
      {shown}
    </button>
  );
}

it('opens a clinic that was joined just now, with its rights, also on the page beneath the invitation', async () => {
  clinic = await openTestClinic();
  session$.set({ user: { id: 'sami' } } as AuthSession);
  // Writes the clinic, the membership and one right, because the button's text needs both the
  // clinic and its rights. One id serves for all three rows, as they are in different tables.
  const join = async (id: string, joinedAt: string) => {
    await clinic.powersync.execute('insert into organizations (id, name) values (?, ?)', [id, id]);
    await clinic.powersync.execute(
      'insert into user_organization_associations (id, user_id, organization_id, created_at) values (?, ?, ?, ?)',
      [id, 'sami', id, joinedAt],
    );
    await clinic.powersync.execute(
      'insert into resolved_permissions (id, user_id, organization_id, resource, action) values (?, ?, ?, ?, ?)',
      [id, 'sami', id, 'patients', 'view'],
    );
  };
  const pageNamed = (name: string) => screen.getByRole('button', { name });
  const openClinics = () => ['patients', 'invitation'].map((name) => pageNamed(name).textContent);

  await join('yasmin', '2026-01-01');
  await clinic.show(
    ['patients', 'invitation'].map((name) => (
      <PageName key={name} value={name}>
        <UserProviders>
          <PermissionProviderBridge>
            <OpenClinic />
          </PermissionProviderBridge>
        </UserProviders>
      </PageName>
    )),
  );
  await vi.waitFor(() => expect(pageNamed('patients').textContent).toBe('yasmin: patients'));
  // From here on the patients page is out of focus, so the choice made below has to reach a page
  // that isn't in front.
  await act(async () => pageInFront$.set('invitation'));
  await join('noor', '2026-02-01');
  await clinic.sync();
  await act(async () => pageNamed('invitation').click());
  expect(openClinics()).toEqual(['noor: patients', 'noor: patients']);
});
