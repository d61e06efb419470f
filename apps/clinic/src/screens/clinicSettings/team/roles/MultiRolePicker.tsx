/*
 * Lists the available roles as checkbox tiles and reports each new selection through onChange,
 * without keeping a selection of its own. A tick passes through choose, which asks for
 * confirmation before someone is made an owner, and then through toggle, which works out the new
 * set of roles. Roles that are not available are left out of the list, while refused ones stay
 * visible but disabled, with the reason as a note.
 */
import { type MemberRole, sortRoleSet } from '@quorvelane/domain/permissions';
import { mapRole, mapRoleDescription, type RoleChangePolicy } from '@quorvelane/domain/teamPolicies';
import { View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { CheckboxTile } from '#/components/CheckboxTile';

type Availability = RoleChangePolicy['roleAvailability'][number];

type Props = {
  value: readonly string[];
  onChange: (roles: MemberRole[]) => void;
  onBlur: () => void;
  availability: readonly Availability[];
  /** Texts by the reason for which a role is refused. */
  reasonStrings: Readonly<Record<string, string>>;
  currentRoles: readonly string[];
};

const PROMOTE = 'ترقية إلى مالك';

/** Checkboxes for the roles that a member can have. */
export function MultiRolePicker({ value, onChange, onBlur, availability, reasonStrings, currentRoles }: Props) {
  const confirmDestructive = useConfirmDestructiveAction();
  const toggle = ({ role, required, groupMode }: Availability, isTicked: boolean) => {
    // Backs up the disabled tile: where several roles can be combined, a required one can't be
    // unticked.
    if (required && !isTicked && groupMode === 'multi') return;
    // In single mode a tick replaces the whole selection. Otherwise the role is first taken out
    // and then added again if ticked, so it can't appear twice: ticking "owner" beside "doctor"
    // gives both, and unticking it leaves "doctor".
    const others = groupMode === 'single' ? [] : value.filter((other) => other !== role);
    onChange(sortRoleSet(isTicked ? [...others, role] : others) as MemberRole[]);
  };
  const choose = (chosen: Availability, isTicked: boolean) => {
    // Asks only when ownership is new. An owner whose tile is unticked and ticked again in the
    // same form gets no question.
    if (chosen.role !== 'owner' || !isTicked || currentRoles.includes('owner')) return toggle(chosen, isTicked);
    confirmDestructive({
      title: PROMOTE,
      message: 'سيُمنَح هذا المستخدم صلاحيات كاملة على العيادة، ولا يمكن التراجع عن ذلك لاحقًا. هل تريد المتابعة؟',
      deletesNothing: true,
      destructiveActionLabel: PROMOTE,
      // The selection changes only here, so the tile stays unticked if the dialog is dismissed.
      onDestructiveActionPress: () => toggle(chosen, isTicked),
    });
  };
  return (
    <View className="gap-2">
      {availability
        .filter(({ available }) => available)
        .map((choice) => (
          <RoleCheckboxTile
            key={choice.role}
            role={choice.role}
            refusal={choice.reason && (reasonStrings[choice.reason] ?? null)}
            isRequired={choice.required}
            isChecked={value.includes(choice.role)}
            onChange={(isTicked) => choose(choice, isTicked)}
            onBlur={onBlur}
          />
        ))}
    </View>
  );
}

type TileProps = {
  role: MemberRole;
  refusal: string | null;
  isRequired: boolean;
  isChecked: boolean;
  onChange: (isTicked: boolean) => void;
  onBlur: () => void;
};

/**
 * A refusal takes precedence over the note for a required role, and hides the role's description.
 */
const RoleCheckboxTile = ({ role, refusal, isRequired, ...tile }: TileProps) => (
  <CheckboxTile
    value={role}
    title={mapRole(role) ?? role}
    description={refusal ? undefined : mapRoleDescription(role)}
    note={refusal ?? (isRequired ? 'دور أساسي — لا يمكن إلغاؤه.' : undefined)}
    noteTone={refusal ? 'error' : 'muted'}
    isDisabled={Boolean(refusal) || isRequired}
    testID={`role-${role}`}
    {...tile}
  />
);
