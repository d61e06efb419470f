/*
 * Lays out the permissions of a clinic as an accordion, with cards inside each section. It turns
 * the form's values into a map of effective permissions once per render, and takes each section's
 * summary from it. Errors are collected per card, and the first one replaces the summary in the
 * header, so that a collapsed section still shows why saving is blocked. Ticks go straight from
 * the cards to the callbacks in the props; nothing is stored here.
 */
import { summarizeGroupAccess } from '@quorvelane/domain/permissions/grantSummaries';
import type { PermissionFormValues, PolicyDescriptor } from '@quorvelane/domain/teamPolicies';
import { useMemo } from 'react';
import { EditableAccordion } from '#/components/EditableAccordion';
import { PermissionCards } from '#/components/permissions/PermissionCards';
import { useCustomWalletsEnabled } from '#/records/money/wallets/walletGates';
import { cardHeight, PERMISSION_GROUPS } from './permissionGroups';
import { type ErrorsBySlot, effectiveMapFromValues, errorsOfCard } from './permissionValues';
import { SectionCard } from './SectionCard';
import type { ToggleSlot } from './SlotList';
import type { ToggleSubgroup } from './Subgroup';

type Props = {
  descriptor: PolicyDescriptor;
  values: PermissionFormValues;
  targetIsDoctor: boolean;
  errorsBySlot: ErrorsBySlot;
  /**
   * Without this callback the accordion is read-only too.
   */
  onToggle?: ToggleSlot;
  onSubgroupToggle?: ToggleSubgroup;
};

/** All permissions of a clinic in collapsible sections, each with a summary of what is allowed. */
export function PermissionGroups(props: Props) {
  const { descriptor, values, targetIsDoctor, errorsBySlot, onToggle } = props;
  const custom_wallets = useCustomWalletsEnabled();
  // SectionCard compares its props by identity, so a new object on each render would make every
  // card render again.
  const gates = useMemo(() => ({ custom_wallets }), [custom_wallets]);
  const effective = effectiveMapFromValues(descriptor, values);
  return (
    <EditableAccordion
      readOnly={!onToggle}
      defaultExpandedValues={['patients']}
      sections={PERMISSION_GROUPS.map(({ key, title, icon, rtl, cards }) => {
        // Kept as a flat list in the order of the cards, so the header shows the error of the
        // topmost card that has one.
        const errors = cards.flatMap((card) => errorsOfCard(card, descriptor, errorsBySlot));
        return {
          value: key,
          title,
          icon,
          iconClassName: rtl ? 'rtl:-scale-x-100' : undefined,
          // An error that prevents saving takes the place of the summary.
          summary: errors[0] ?? summarizeGroupAccess(effective, key, targetIsDoctor) ?? undefined,
          summaryTextSize: 'xs',
          summaryTextClassName: 'text-typography-500',
          hasError: errors.length > 0,
          isWide: true,
          content: (
            <PermissionCards
              cards={cards.map((def) => ({
                key: def.title,
                size: cardHeight(def, descriptor, gates),
                content: <SectionCard def={def} gates={gates} {...props} />,
              }))}
            />
          ),
        };
      })}
    />
  );
}
