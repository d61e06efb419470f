/*
 * Lays out the platform's permissions as checkboxes, in one section per group and one card per
 * resource. It keeps no ticks of its own: they come in through `values`, and a click goes out
 * through `onToggle` under the same `permissionKey`, for the parent to apply. Whether a box is
 * locked depends on the viewer's permissions, not on those of the operator being edited.
 */
import { permissionKey } from '@quorvelane/domain/permissions';
import { summarizePlatformGroupAccess } from '@quorvelane/domain/permissions/platform/platformGrants';
import {
  actionLabel,
  actionsFor,
  allPlatformPairs,
  PLATFORM_PERMISSION_GROUPS,
  resourceLabel,
} from '@quorvelane/domain/permissions/platform/platformTexts';
import { useCallback } from 'react';
import { View } from 'react-native';
import { EditableAccordion } from '#/components/EditableAccordion';
import { PermissionCardShell } from '#/components/permissions/PermissionCardShell';
import { PermissionCards } from '#/components/permissions/PermissionCards';
import { PermissionCheckboxRow } from '#/components/permissions/PermissionCheckboxRow';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import type { PlatformPermissionValues } from './permissionChanges';
import { GROUP_ICONS, RESOURCE_ICONS } from './permissionIcons';

type Props = {
  /**
   * A key that is missing here counts as switched off.
   */
  values: PlatformPermissionValues;
  /** The permissions that the operator's roles include. */
  defaults: ReadonlySet<string>;
  /** Without it, the permissions are read-only. */
  onToggle?: (key: string, isOn: boolean) => void;
};

/** All permissions of the platform, in sections that summarize what the operator has of them. */
export function PlatformPermissionGroups({ values, ...rows }: Props) {
  // Built from the values on display, so the summaries follow ticks that aren't saved yet.
  const held = allPlatformPairs().filter((pair) => values[permissionKey(pair)]);
  // A card's `size` is one for the title plus one for each pair of actions, as the boxes stand
  // about two to a row: 5 actions give 1 + 3 = 4.
  return (
    <EditableAccordion
      sections={PLATFORM_PERMISSION_GROUPS.map((group) => ({
        value: group.key,
        title: group.title,
        icon: GROUP_ICONS[group.key],
        summary: summarizePlatformGroupAccess(held, group) ?? undefined,
        summaryTextSize: 'xs',
        summaryTextClassName: 'text-typography-500',
        hasError: false,
        isWide: true,
        content: (
          <PermissionCards
            cards={group.resources.map((on) => ({
              key: on,
              size: 1 + Math.ceil(actionsFor(on).length / 2),
              content: (
                <PermissionCardShell icon={RESOURCE_ICONS[on]} rtl={false} title={resourceLabel(on)}>
                  <View className="flex-row flex-wrap gap-x-3">
                    {actionsFor(on).map((action) => (
                      <View key={action} className="min-w-32 shrink grow basis-[45%]">
                        <Row
                          on={on}
                          action={action}
                          isChecked={values[permissionKey({ on, action })] ?? false}
                          {...rows}
                        />
                      </View>
                    ))}
                  </View>
                </PermissionCardShell>
              ),
            }))}
          />
        ),
      }))}
    />
  );
}

type RowProps = Omit<Props, 'values'> & { on: string; action: string; isChecked: boolean };

/** One permission. Operators can't grant what they lack themselves, but they can withdraw it. */
function Row({ on, action, isChecked, defaults, onToggle }: RowProps) {
  const key = permissionKey({ on, action });
  // Both conditions are needed. A permission that the viewer lacks can still be unticked while it
  // is on; once off, the box locks and can't be ticked again by this viewer.
  const isLocked = !usePlatformCan()({ on, action }) && !isChecked;
  // Stays the same function while `onToggle` and the key do. Without `onToggle`, the row gets no
  // handler at all, which makes it read-only.
  const toggle = useCallback((isOn: boolean) => onToggle?.(key, isOn), [onToggle, key]);
  return (
    <PermissionCheckboxRow
      label={actionLabel(action)}
      note={defaults.has(key) ? '(افتراضي للدور)' : undefined}
      checked={isChecked}
      disabled={isLocked}
      reasonText={isLocked ? 'لا يمكنك منح صلاحية لا تملكها أنت.' : undefined}
      onChange={onToggle && toggle}
      testID={`platform-perm-${key}`}
    />
  );
}
