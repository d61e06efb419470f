import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { PhoneChoiceSegment } from './PhoneChoiceSegment';
import type { PatientAction } from './usePatientActions';

type Props = {
  action: PatientAction;
  /** Whether the label is shown. Otherwise it is only for screen readers. */
  hasWords?: boolean;
  /** The second half of a split button. */
  children?: ReactNode;
};

/** The button of an action on the patient's page. With several phone numbers, it is a split button. */
export function PatientActionButton({ action, hasWords = true, children }: Props) {
  const { type, label, icon, iconWrapperClassName, actionType = 'secondary', ability, options, onPress } = action;
  const look = {
    size: 'sm',
    action: actionType,
    variant: 'outline',
    testID: `patient-${type}`,
    onPress,
    'aria-label': hasWords ? undefined : label,
    className: hasWords ? undefined : 'px-2.5',
  } as const;
  const content = (
    <>
      <View className={iconWrapperClassName}>
        <ButtonIcon as={icon} />
      </View>
      {hasWords && <ButtonText>{label}</ButtonText>}
    </>
  );
  if (ability) {
    const button = (
      <ProtectedButton ability={ability} {...look} part={children ? 'first' : undefined}>
        {content}
      </ProtectedButton>
    );
    return children ? (
      <View className="flex-row">
        {button}
        {children}
      </View>
    ) : (
      button
    );
  }
  if ((type !== 'phone' && type !== 'whatsapp') || !options) return <Button {...look}>{content}</Button>;
  return (
    <View testID={`patient-${type}-split`} className="flex-row">
      <Button {...look} part="first">
        {content}
      </Button>
      <PhoneChoiceSegment kind={type} options={options} action={actionType === 'primary' ? 'primary' : 'secondary'} />
    </View>
  );
}
