/*
 * Builds the list of subjects whose weekly hours can be shown or edited, each with a label and the
 * right to change it. The clinic is put in front without waiting for the members, who come from a
 * live query that is skipped while members can't have hours of their own. Three rights are looked
 * up once and then handed out: one for the clinic, one for the viewer, one for the other members.
 */
import { type Ability, parseRoles } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildOrganizationMembersQuery } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { getFullName } from '#/utils/getFullName';
import { useIsMemberSchedulesEnabled } from './useIsMemberSchedulesEnabled';

/** The right to change the clinic's hours. */
export const SCHEDULE_EDIT_ABILITY: Ability = { on: 'organization_settings', action: 'edit' };

export type ScheduleSubjectInfo = {
  /** The membership; null for the clinic. */
  memberId: string | null;
  userId: string | null;
  label: string;
  canEdit: boolean;
};

/** The subjects of the hours' editor: the clinic, the viewer, then doctors and all other members. */
export const useScheduleSubjects = (): ScheduleSubjectInfo[] => {
  const { userId: viewerId } = useUser();
  const { organizationId } = useOrganization();
  const canEditClinic = useCan(SCHEDULE_EDIT_ABILITY).ok;
  const canEditOwn = useCan({ on: 'own_appointments', action: 'edit' }).ok;
  const canEditOthers = useCan({ on: 'non_own_appointments', action: 'edit' }).ok;
  // The same builder is kept between renders until the clinic changes.
  const build = useMemo(() => createBuildOrganizationMembersQuery(organizationId), [organizationId]);
  const { data: members } = useLiveQuery(useIsMemberSchedulesEnabled() ? build : skipToken, 'schedule:members');

  return useMemo(() => {
    const clinic = { memberId: null, userId: null, label: 'العيادة', canEdit: canEditClinic };
    // Without data, as when the query is skipped, the list holds just the clinic. Disabled members
    // are left out.
    const ranked = (members ?? [])
      .filter(({ disabled_at }) => !disabled_at)
      .map((member) => {
        const isViewer = member.user_id === viewerId;
        // The rank decides before the name: a viewer who is also a doctor gets 0, not 1. Equal
        // ranks are sorted by label in Arabic order.
        return {
          rank: isViewer ? 0 : parseRoles(member.roles).includes('doctor') ? 1 : 2,
          subject: {
            memberId: member.id,
            userId: member.user_id,
            label: getFullName(member) || 'عضو بلا اسم',
            canEdit: isViewer ? canEditOwn : canEditOthers,
          },
        };
      })
      .sort((one, other) => one.rank - other.rank || one.subject.label.localeCompare(other.subject.label, 'ar'));
    return [clinic, ...ranked.map(({ subject }) => subject)];
  }, [members, viewerId, canEditClinic, canEditOwn, canEditOthers]);
};
