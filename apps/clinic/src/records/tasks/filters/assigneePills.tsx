/*
 * Builds the pills in a fixed order: the viewer's own tasks, tasks without an assignee, roles,
 * then the other members. Each kind forms a group, empty groups are dropped, and the rest are
 * flattened into one list with dividers between them. Prefixes on the values keep roles and
 * members apart once they share that list.
 */
import type { ColleagueRole } from '@quorvelane/domain/permissions/roles';
import UserRoundX from 'lucide-react-native/icons/user-round-x';
import type { QuickActionPillGroupItem } from '#/components/pills/QuickActionPills.types';
import { DoctorFace } from '#/records/team/DoctorFace';
import { doctorPillOption } from '#/records/team/doctorPillOption';
import { getFullName } from '#/utils/getFullName';
import { MEMBER_KEY_PREFIX, ROLE_KEY_PREFIX } from './assigneeSelection';
import { TASK_ROLE_LABELS, type TaskMember } from './taskAssignees';

type Member = TaskMember & { user_id: string | null; first_name: string | null; last_name: string | null };

export type AssigneePillSources = {
  members: readonly Member[];
  /**
   * Shown whatever `canSeeNonOwn` says, so a caller must pass an empty list for viewers who see
   * only their own tasks.
   */
  roleBundles: readonly ColleagueRole[];
  viewerMembershipId: string | null | undefined;
  /** Whether the viewer may see tasks of others. If not, the only pill is their own. */
  canSeeNonOwn: boolean;
};

/** The pills that filter tasks by assignee. `assigneeSelection.ts` reads their values. */
export const buildAssigneePillItems = ({
  members,
  roleBundles,
  viewerMembershipId,
  canSeeNonOwn,
}: AssigneePillSources): QuickActionPillGroupItem[] => {
  // Undefined if the viewer is not among the members: their pill then has no face, and nobody is
  // left out of `others`.
  const viewer = members.find(({ id }) => id === viewerMembershipId);
  const mine: QuickActionPillGroupItem = {
    value: 'mine',
    label: 'مهامي',
    leading: viewer && <DoctorFace userId={viewer.user_id} name={getFullName(viewer)} />,
  };
  const others = canSeeNonOwn ? members.filter((member) => member !== viewer) : [];
  const groups: QuickActionPillGroupItem[][] = [
    viewerMembershipId ? [mine] : [],
    canSeeNonOwn ? [{ value: 'unassigned', label: 'غير معيّنة', icon: UserRoundX }] : [],
    roleBundles.map((role) => ({ value: ROLE_KEY_PREFIX + role, label: TASK_ROLE_LABELS[role] })),
    others.map((member) =>
      doctorPillOption({ key: member.id, userId: member.user_id, textValue: getFullName(member) }, MEMBER_KEY_PREFIX),
    ),
  ];
  // Empty groups must go before the dividers are set, because the last group is found by its
  // position: with two groups left, group 0 ends with a divider and group 1 does not.
  const shown = groups.filter((items) => items.length > 0);
  return shown.flatMap((items, group) =>
    items.map((item, at) => ({
      ...item,
      isFollowedByDivider: at === items.length - 1 && group < shown.length - 1,
    })),
  );
};
