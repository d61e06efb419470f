import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { ProtectedButton } from '../../../components/permissions/ProtectedButton';
import { PhoneChoiceSegment } from './PhoneChoiceSegment';
import type { PatientAction } from './usePatientActions';

type Props = {
  action: PatientAction;
  /** Without them the label is only spoken. */
  hasWords?: boolean;
};

/** One action of the patient's page; with several numbers, a button of two halves. */
export function PatientActionButton({ action, hasWords = true }: Props) {
  const { type, label, icon, iconWrapperClassName, actionType = 'secondary', ability, options, onPress } = action;
  const look = {
    size: 'sm',
    action: actionType,
    variant: 'outline',
    testID: `patient-${type}`,
    onPress,
    ...(!hasWords && { 'aria-label': label, className: 'px-2.5' }),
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
    return (
      <ProtectedButton ability={ability} {...look}>
        {content}
      </ProtectedButton>
    );
  }
  if ((type !== 'phone' && type !== 'whatsapp') || !options) return <Button {...look}>{content}</Button>;
  return (
    <View testID={`patient-${type}-split`} className="flex-row">
      <Button {...look} className="rounded-e-none">
        {content}
      </Button>
      <PhoneChoiceSegment kind={type} options={options} action={actionType === 'primary' ? 'primary' : 'secondary'} />
    </View>
  );
}
