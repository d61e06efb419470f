/*
 * Shows the roles as tiles in the order of `options` and reports the chosen one to the caller,
 * which holds the value. A role that can't be assigned stays visible but disabled, with its
 * reason.
 */
import { mapRole, mapRoleDescription } from '@quorvelane/domain/teamPolicies';
import { SelectableTile, SelectableTileGroup } from '#/components/SelectableTile';
import type { InviteRoleOption } from '../inviteFormModel';

/**
 * Derived from the option type, so that `onChange` can only report roles that an option can have.
 */
type Role = InviteRoleOption['role'];

type TileProps = { option: InviteRoleOption; isSelected: boolean; onSelect: () => void; onBlur?: () => void };

/**
 * Falls back to the role's own key as title if `mapRole` has no name for it. The remaining props
 * come last in the spread and would override the ones above if they shared a name.
 */
const RoleTile = ({ option: { role, enabled, reason }, ...tile }: TileProps) => (
  <SelectableTile
    title={mapRole(role) ?? role}
    description={mapRoleDescription(role)}
    reason={reason}
    isDisabled={!enabled}
    testID={`role-tile-${role}`}
    {...tile}
  />
);

type Props = {
  /**
   * Wider than `Role`, so a value outside `options` is possible: it selects no tile, and
   * `hasChoice` is false.
   */
  value: string | null | undefined;
  onChange: (role: Role) => void;
  onBlur?: () => void;
  options: readonly InviteRoleOption[];
};

/** The roles from which an invitation can have one, each with a description. */
export const RolePicker = ({ value, onChange, onBlur, options }: Props) => (
  <SelectableTileGroup label="دور المستخدم" hasChoice={options.some(({ role }) => role === value)}>
    {options.map((option) => (
      <RoleTile
        key={option.role}
        option={option}
        isSelected={option.role === value}
        onSelect={() => onChange(option.role)}
        onBlur={onBlur}
      />
    ))}
  </SelectableTileGroup>
);
