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
  /** What it takes: who lacks it sees the entry dimmed, and is told why when they press it. */
  ability?: Ability;
  /** Why it can't be done with this record or now, for whoever has the ability. */
  refusal?: string | null;
  /** The operator's right that it takes: a shield says so where it asks for a second factor first. */
  stepUp?: Permission;
  /** Stands apart from those before it. */
  isApart?: boolean;
  onPress: () => void;
};

type Props = {
  /** At the far end of a row, of a part of one, or in the bar of a page. */
  place: 'row' | 'part' | 'bar';
  /** Spoken for the button, and when the menu opens. */
  label?: string;
  actions: readonly MenuAction[];
  /** Above the entries: what the row has no room for. */
  children?: ReactNode;
  /** One of them is under way. The menu can't be opened then, but its button keeps the keyboard's focus. */
  isBusy?: boolean;
  testID: string;
};

/** What else can be done with a record, behind a button. */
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

/** The same entries, for a menu that opens otherwise. */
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
    // Not the ring around it, which says where the keyboard is.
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
  // Menus have no room for reasons: as fingers do, everybody presses to read them.
  const effect = resolveEffect(undefined, reasons, true);
  if (effect === 'hide') return null;
  if (effect === 'step-up') return <Entry {...entry} onPress={() => void afterStepUp(entry.onPress)} />;
  return <Entry {...entry} refusal={null} isRefused onPress={() => copy.alert(reasons, 'menu_item')} />;
}
