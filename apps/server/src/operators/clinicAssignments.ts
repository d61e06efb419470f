/*
 * Records which operators look after which clinics, with who assigned them and why.
 * `clinicsInSight` joins these clinics with those that an operator opened, so a row here widens
 * what that operator can reach, and removing it takes that away.
 */
import { perStore } from '../store/perStore.ts';

type Assignment = { organization_id: string; operator_id: string; assigned_by: string; reason: string };

/** The clinics that operators look after without having opened them. */
export const clinicAssignmentsOf = perStore(({ sqlite }) => {
  const selectClinics = sqlite
    .prepare<[string], string>('select organization_id from clinic_assignments where operator_id = ?')
    .pluck();
  // The id settles ties between assignments made in the same millisecond, so the order stays the
  // same from call to call.
  const selectOperators = sqlite
    .prepare<[string], string>(
      'select operator_id from clinic_assignments where organization_id = ? order by assigned_at, operator_id',
    )
    .pluck();
  // A repeated assignment is ignored, not replaced: the first reason, assigner and time remain.
  // The values follow the order of the table's columns, which has to match.
  const insert = sqlite.prepare(
    `insert or ignore into clinic_assignments
     values (@organization_id, @operator_id, @assigned_by, @reason, @assigned_at)`,
  );
  const remove = sqlite.prepare('delete from clinic_assignments where organization_id = ? and operator_id = ?');
  const removeClinic = sqlite.prepare('delete from clinic_assignments where organization_id = ?');
  const removeOperator = sqlite.prepare('delete from clinic_assignments where operator_id = ?');

  return {
    clinicsOf: (operatorId: string): string[] => selectClinics.all(operatorId),
    /** Who was assigned first comes first. */
    operatorsOf: (organizationId: string): string[] => selectOperators.all(organizationId),
    /** False when they were assigned already. */
    add: (assignment: Assignment): boolean =>
      insert.run({ ...assignment, assigned_at: new Date().toISOString() }).changes > 0,
    /** False when there was none. */
    remove: (organizationId: string, operatorId: string): boolean => remove.run(organizationId, operatorId).changes > 0,
    forgetClinic: (organizationId: string): void => void removeClinic.run(organizationId),
    forgetOperator: (operatorId: string): void => void removeOperator.run(operatorId),
  };
});
