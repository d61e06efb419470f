/*
 * Supplies a picker with the assignable doctors of the current clinic. The query builder goes to
 * the list hook, whose result is returned with one function replaced: the text of an item may now
 * be read from the database, for a chosen member whom the list doesn't contain.
 */
import { useSystem } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { getFullName } from '#/utils/getFullName';
import { type AssignedDoctorListOptions, createBuildAssignedDoctorListQuery, readMemberName } from './memberQueries';

type Named = { key?: string | null; user_id?: string | null; first_name?: string | null; last_name?: string | null };

/** The doctors to whom a record can be assigned, as the searchable items of a picker. */
export const useAssignedDoctorsList = ({
  excludeDisabled = false,
  keepMembershipId = null,
  includeAllRoles = false,
}: AssignedDoctorListOptions = {}) => {
  const { db } = useSystem();
  const { organizationId } = useNullableOrganization();
  // Each value that shapes the query is also in `key`; a new option belongs in both places.
  const list = useDatabaseList({
    name: 'appointment-form:doctors-combobox',
    key: ['assigned_doctors', organizationId, excludeDisabled, keepMembershipId, includeAllRoles],
    autoFilter: true,
    skipCount: true,
    buildQuery: createBuildAssignedDoctorListQuery(organizationId, {
      excludeDisabled,
      keepMembershipId,
      includeAllRoles,
    }),
    getTextValueWithExtraPropsForItem: (doctor) => ({ textValue: getFullName(doctor) }),
  });
  return {
    ...list,
    getTextValueWithExtraPropsForItem: async (doctor: Named) => {
      // A loaded row has a `first_name`, even if it is null. If it is undefined, only the key is
      // at hand and the name must be read; without a key there is nothing to look up.
      const isKnown = doctor.first_name !== undefined || !doctor.key;
      const found = (isKnown ? doctor : await readMemberName(db, doctor.key ?? '')) ?? {};
      return { user_id: found.user_id, textValue: getFullName(found) };
    },
  };
};

export type AssignedDoctorItem = ReturnType<typeof useAssignedDoctorsList>['items'][number];
