/*
 * Draws the menu of actions for one patient row and runs the chosen one. `PatientRowMenu` sets the
 * archive scope, and `Menu` inside it gets the actions, drops those that the user may not do and
 * draws the rest, with editing last. The menu reports a choice by key, which is the action's id,
 * so `onAction` looks it up in the same allowed list that was drawn.
 */
import type { ComponentProps, RefObject } from 'react';
import { View } from 'react-native';
import { MenuSurface } from '#/components/layers/ResponsiveMenu';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { showCopiedToast } from '#/components/phone/usePhoneContact';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { type PatientAction, usePatientActions } from '../actions/usePatientActions';
import { ArchivedPatientScopeView } from '../archive/ArchivedPatientScope';
import type { PatientListRow } from './decodePatientRow';

type Props = {
  patient: PatientListRow;
  onEdit: (patient: PatientListRow) => void;
  isOpen: boolean;
  onClose: () => void;
  /** The button that opened the menu. */
  buttonRef: RefObject<View | null>;
};

/** The menu of a patient in the list. */
export default function PatientRowMenu(props: Props) {
  // `Menu` is a component of its own so that its hooks run below the scope; called here, they
  // would run above it.
  return (
    <ArchivedPatientScopeView isArchived={props.patient.archived_at !== null}>
      <Menu {...props} />
    </ArchivedPatientScopeView>
  );
}

function Menu({ patient, onEdit, isOpen, onClose, buttonRef }: Props) {
  const checker = useAbilityChecker();
  const { actions } = usePatientActions(patient, { onEdit, onCopied: showCopiedToast });
  // An action without an ability stays in the menu. While there is no checker, `?.` gives
  // undefined, so actions that need an ability are hidden.
  const allowed = actions.filter(({ ability }) => !ability || checker?.check(ability).ok);
  const others = allowed.filter(({ type }) => type !== 'edit');
  const edit = allowed.filter(({ type }) => type === 'edit');
  // The cast changes the type alone: the same ref object serves as anchor and as `finalFocusRef`.
  const anchor = buttonRef as unknown as ComponentProps<typeof MenuSurface>['anchorRef'] & { current: View | null };

  return (
    <MenuSurface
      label="خيارات المريض"
      placement="bottom right"
      offset={5}
      isOpen={isOpen}
      close={onClose}
      anchorRef={anchor}
      finalFocusRef={anchor}
      onAction={(key) => allowed.find(({ id }) => id === key)?.onPress()}
    >
      {({ Item, Icon, Label, Separator }) => {
        const draw = ({ id, icon, iconWrapperClassName, label, phone, actionType }: PatientAction) => (
          <Item key={id} textValue={label} isDestructive={actionType === 'negative'} testID={`patient-action-${id}`}>
            <View className={iconWrapperClassName}>
              <Icon as={icon} />
            </View>
            <View className="shrink">
              <Label>{label}</Label>
              {phone && <PhoneNumber value={phone} className="font-num text-typography-500 text-xs" />}
            </View>
          </Item>
        );
        // The separator needs an action on both sides, so it is left out when either group is
        // empty.
        return (
          <>
            {others.map(draw)}
            {others.length > 0 && edit.length > 0 && <Separator />}
            {edit.map(draw)}
          </>
        );
      }}
    </MenuSurface>
  );
}
