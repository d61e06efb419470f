/*
 * Tests the two hooks that choose the doctor for a new appointment, chained as the appointments
 * page chains them. A small component prints the result for each of four treatments, and the tests
 * compare the printed text under different permissions.
 */
import { evaluatePredicate, type PermissionChecker } from '@quorvelane/domain/permissions';
import { screen } from '@testing-library/react';
import { View } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Text } from '#/components/Text';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestClinic } from '#test/openTestClinic';
import { useAssignableAppointmentDoctor } from './useAssignableAppointmentDoctor';
import { useImpliedTreatmentAssignee } from './useImpliedTreatmentAssignee';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// One treatment belongs to the viewer, one to a colleague and one to nobody.
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.db
    .insertInto('treatments')
    .values([
      { id: 'mine', assigned_organization_member_id: 'me' },
      { id: 'theirs', assigned_organization_member_id: 'omar' },
      { id: 'nobodys' },
    ] as never)
    .execute();
});
afterEach(() => clinic.close());

/**
 * The last entry stands for an appointment that is booked without any treatment.
 */
const treatments = ['mine', 'theirs', 'nobodys', undefined];
/**
 * Printed as JSON because React renders null as nothing; this way a missing doctor can be seen in
 * the text.
 */
function Preset({ treatmentId }: { treatmentId: string | undefined }) {
  return <Text>{JSON.stringify(useAssignableAppointmentDoctor(useImpliedTreatmentAssignee(treatmentId)))}</Text>;
}

/**
 * Takes the refused abilities as `on.action`, for instance `non_own_appointments.add`, and allows
 * all others.
 */
const open = async (refused: string[]) => {
  const permission = {
    memberId: 'me',
    // Predicates go through the domain's own evaluation, and only the answer for a single ability
    // is made up here.
    can: (predicate) => evaluatePredicate(predicate, ({ on, action }) => !refused.includes(`${on}.${action}`)),
  } as PermissionChecker;
  await clinic.show(
    <PermissionCheckerContext value={permission}>
      <AbilityCheckerProvider>
        <View testID="presets">
          {treatments.map((id) => (
            <Preset key={String(id)} treatmentId={id} />
          ))}
        </View>
      </AbilityCheckerProvider>
    </PermissionCheckerContext>,
  );
};
const presets = () => screen.getByTestId('presets').textContent;

it("names a treatment's doctor for its next appointment", async () => {
  await open([]);
  // The four results run together without separators, in the order of `treatments`. The
  // treatments' doctors come from the database, so the text may take a while to settle.
  await vi.waitFor(() => expect(presets()).toBe('"me""omar"nullnull'));
});

// The colleague's treatment now gives null, while the viewer's own still gives `me`: that one
// needs no right to book for others.
it('names only the viewer when they may not book for colleagues', async () => {
  await open(['non_own_appointments.add']);
  await vi.waitFor(() => expect(presets()).toBe('"me"nullnullnull'));
});
