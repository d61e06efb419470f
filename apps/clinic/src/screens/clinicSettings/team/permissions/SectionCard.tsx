/*
 * Renders one card of permissions, in the layout that its definition asks for: a single list, a
 * main list with subgroups, mirrored rows from other cards, or a pair for own records and those of
 * others. Lists and subgroups read the same form values and report ticks through the same
 * callbacks, so a mirrored permission changes together with its original. A custom comparison
 * keeps a card from rendering when only values of other cards have changed.
 */
import { RESOURCE_LABEL_AR } from '@quorvelane/domain/permissions/permissionTexts';
import type { PermissionFormValues, PolicyDescriptor } from '@quorvelane/domain/teamPolicies';
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import type { IconComponent } from '#/components/Icon';
import { PermissionCardShell } from '#/components/permissions/PermissionCardShell';
import {
  isSameCard,
  OTHERS_ICON,
  OWN_ICON,
  type PermissionCardDefinition,
  type PermissionGates,
  type SubgroupDefinition,
} from './permissionGroups';
import { type ErrorsBySlot, errorsOfCard } from './permissionValues';
import { errorsOf, SlotList, SlotRow, type ToggleSlot } from './SlotList';
import { Subgroup, type ToggleSubgroup } from './Subgroup';

type Editing = {
  descriptor: PolicyDescriptor;
  values: PermissionFormValues;
  errorsBySlot: ErrorsBySlot;
  onToggle?: ToggleSlot;
  onSubgroupToggle?: ToggleSubgroup;
};

/**
 * A subgroup without a gate is shown in every clinic.
 */
const isOpen = ({ gate }: SubgroupDefinition, gates: PermissionGates) => !gate || gates[gate];

/**
 * Wraps a subgroup in a column of its own, or renders nothing if its gate is closed.
 */
function ExtraSubgroup({
  sub,
  descriptor,
  gates,
  ...editing
}: Editing & { sub: SubgroupDefinition; gates: PermissionGates }) {
  const slots = descriptor.slots[sub.resource];
  // A resource that the descriptor doesn't have would otherwise leave a heading with a checkbox
  // and no permissions below it.
  if (!slots || !isOpen(sub, gates)) return null;
  const { title, icon, rtl, resource } = sub;
  return (
    <Column>
      <Subgroup {...{ title, icon, resource, slots }} iconRtl={rtl} {...editing} />
    </Column>
  );
}

type ShellProps = { icon: IconComponent; rtl?: boolean; title: string; errorMessages: readonly string[] };

const CardShell = ({ rtl = false, children, ...shell }: ShellProps & { children: ReactNode }) => (
  <PermissionCardShell rtl={rtl} {...shell}>
    <View className="flex-row flex-wrap gap-x-3 gap-y-1">{children}</View>
  </PermissionCardShell>
);

/** Two columns stand side by side, or one below the other where large text leaves no room. */
const Column = ({ children }: { children: ReactNode }) => (
  <View className="min-w-32 shrink grow basis-[45%]">{children}</View>
);

type Props = Editing & { def: PermissionCardDefinition; targetIsDoctor: boolean; gates: PermissionGates };

/** Memoized, so that a tick renders only its own card: there are a hundred permissions. */
export const SectionCard = memo(Card, (before, { values, ...after }) => {
  // Everything except the values must be identical, callbacks and gates included. A parent that
  // makes one of them anew on each render defeats the memoization.
  const isSame = (Object.keys(after) as (keyof typeof after)[]).every((name) => before[name] === after[name]);
  // Values are compared only for the resources on this card. A tick in patient_labels renders the
  // card of the patients again, but not that of the chairs; one in own_treatments renders its own
  // card and the one that mirrors it.
  return isSame && isSameCard(after.def, before.values, values);
});

function Card({ def, targetIsDoctor, gates, ...editing }: Props) {
  const { descriptor, values, errorsBySlot, onToggle } = editing;
  const errorMessages = errorsOfCard(def, descriptor, errorsBySlot);
  // The rows of a card's main resource have no heading or group checkbox, unlike those of a
  // subgroup. A missing resource gives an empty list.
  const rowsOf = (resource: string) => (
    <SlotList resource={resource} slots={descriptor.slots[resource] ?? {}} {...{ values, errorsBySlot, onToggle }} />
  );
  const extras = (subs: readonly SubgroupDefinition[] = []) =>
    subs.map((sub) => <ExtraSubgroup key={sub.resource} sub={sub} gates={gates} {...editing} />);

  const content = () => {
    switch (def.kind) {
      case 'single':
        return <Column>{rowsOf(def.resource)}</Column>;
      case 'composite':
        return (
          <>
            <Column>{rowsOf(def.main)}</Column>
            {extras(def.subgroups)}
          </>
        );
      case 'mirror':
        return (
          <Column>
            {def.slots.map(({ resource, action, label }) => {
              // The descriptor may lack a mirrored permission. Its row is then left out, while the
              // others stay.
              const slot = descriptor.slots[resource]?.[action];
              return (
                slot && (
                  <SlotRow
                    key={`${resource}.${action}`}
                    {...{ resource, action, slot, values, onToggle }}
                    errors={errorsOf(errorsBySlot, resource, action)}
                    labelOverride={typeof label === 'function' ? label({ targetIsDoctor }) : label}
                  />
                )
              );
            })}
          </Column>
        );
      // Remaining kind: own_and_others. Both halves are built as subgroups, so each gets a
      // checkbox for the whole resource, and the extras follow in the same row layout.
      default:
        return extras([
          { resource: def.own, title: RESOURCE_LABEL_AR[def.own] ?? def.own, icon: OWN_ICON },
          { resource: def.nonOwn, title: RESOURCE_LABEL_AR[def.nonOwn] ?? def.nonOwn, icon: OTHERS_ICON },
          ...(def.extras ?? []),
        ]);
    }
  };
  const { icon, rtl, title } = def;
  return <CardShell {...{ icon, rtl, title, errorMessages }}>{content()}</CardShell>;
}
