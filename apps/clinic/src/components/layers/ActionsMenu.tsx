import type { Ability, Permission } from '@quorvelane/domain/permissions';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { showAlert } from '#/device/alert';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { isForLackOfRight } from '#/library/permissions/pickPrimaryReason';
import { useCan } from '#/library/permissions/useCan';
import { mergeClasses } from '#/utils/mergeClasses';
import type { IconComponent } from '../Icon';
import { IconButton } from '../IconButton';
import { resolveEffect } from '../permissions/denialEffects';
import { useProtectedUiCopy } from '../permissions/protectedUiCopy';
import { useIsLeftOut } from '../permissions/refusedOnce';
import { StepUpMenuIcon } from '../permissions/StepUpIcons';
import { useAfterStepUp } from '../permissions/useAfterStepUp';
import { menuParts } from './MenuParts';
import { ResponsiveMenu } from './ResponsiveMenu';

export type MenuAction = {
  id: string;
  label: string;
  icon: IconComponent;
  /** Mirrors a drawing that shows a direction. */
  iconWrapperClassName?: string;
  isDestructive?: boolean;
  /** The right that it needs. Members without it see the entry dimmed, and are told the reason when they press it. */
  ability?: Ability;
  /** Why it can't be done with this record or now, for whoever has the ability. */
  refusal?: string | null;
  /** The operator's right that it needs. A shield is shown where a second factor is asked for first. */
  stepUp?: Permission;
  /** Puts a separator before the entry. */
  isApart?: boolean;
  onPress: () => void;
};

type Props = {
  /** Where the button is: at the end of a row, of a part of a row, or in the bar of a page. */
  place: 'row' | 'part' | 'bar';
  /** The accessible label of the button and of the menu. */
  label?: string;
  actions: readonly MenuAction[];
  /** Shown above the entries: what the row has no room for. */
  children?: ReactNode;
  /** An action is running: the menu can't be opened, but its button keeps the focus. */
  isBusy?: boolean;
  testID: string;
};

/** A menu with the further actions of a record. */
export function ActionsMenu({ place, label = 'خيارات', actions: given, children, isBusy, testID }: Props) {
  const checker = useAbilityChecker();
  const refused = given.filter(({ ability }) => ability && isForLackOfRight(checker?.check(ability).reasons ?? []));
  const isLeftOut = useIsLeftOut(refused.length > 0);
  const actions = isLeftOut ? given.filter((action) => !refused.includes(action)) : given;
  if (isLeftOut && actions.length === 0 && !children) return null;
  return (
    <ResponsiveMenu
      label={label}
      placement={place === 'bar' ? 'bottom' : 'bottom right'}
      offset={place === 'bar' ? undefined : 5}
      trigger={(trigger) => (
        <IconButton
          icon={place === 'bar' ? EllipsisVertical : Ellipsis}
          label={label}
          look={place === 'bar' ? 'outline' : 'row'}
          className={mergeClasses(place === 'part' && 'border-0', isBusy && 'opacity-40')}
          aria-busy={isBusy}
          testID={testID}
          {...trigger}
          onPress={isBusy ? undefined : trigger.onPress}
        />
      )}
    >
      {children}
      <ActionEntries actions={actions} testID={testID} />
    </ResponsiveMenu>
  );
}

/** The entries alone, for a menu with another trigger. */
export const ActionEntries = ({ actions, testID }: Pick<Props, 'actions' | 'testID'>) =>
  actions.map(({ ability, isApart, ...action }, index) => (
    <Fragment key={action.id}>
      {isApart && index > 0 && <Separator />}
      {ability ? (
        <ProtectedEntry {...action} ability={ability} menuTestID={testID} />
      ) : (
        <Entry {...action} menuTestID={testID} />
      )}
    </Fragment>
  ));

type EntryProps = Omit<MenuAction, 'ability' | 'isApart'> & { menuTestID: string; isRefused?: boolean };

const { Item, Icon, Label, Separator } = menuParts;
const Entry = ({
  id,
  label,
  icon,
  iconWrapperClassName,
  isDestructive,
  refusal,
  stepUp,
  isRefused = Boolean(refusal),
  onPress,
  menuTestID,
}: EntryProps) => (
  <Item
    textValue={label}
    isDestructive={isDestructive}
    onPress={refusal ? () => showAlert(label, refusal, [{ text: 'حسناً' }]) : onPress}
    // Dims the content only, not the focus ring around it.
    className={mergeClasses(isRefused && 'native:opacity-40 web:*:opacity-40')}
    testID={`${menuTestID}-${id}`}
  >
    <View className={iconWrapperClassName}>
      <Icon as={icon} />
    </View>
    <Label>{label}</Label>
    {stepUp && <StepUpMenuIcon permission={stepUp} />}
  </Item>
);

function ProtectedEntry({ ability, ...entry }: EntryProps & { ability: Ability }) {
  const { ok, reasons } = useCan(ability);
  const copy = useProtectedUiCopy();
  const afterStepUp = useAfterStepUp(reasons);
  if (ok) return <Entry {...entry} />;
  // Menus have no tooltips for the reasons: as on touch screens, people press the entry to read them.
  const effect = resolveEffect(undefined, reasons, true);
  if (effect === 'hide') return null;
  if (effect === 'step-up') return <Entry {...entry} onPress={() => void afterStepUp(entry.onPress)} />;
  return <Entry {...entry} refusal={null} isRefused onPress={() => copy.alert(reasons, 'menu_item')} />;
}
