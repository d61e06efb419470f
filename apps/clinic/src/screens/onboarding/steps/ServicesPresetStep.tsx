import { View } from 'react-native';
import { Text } from '../../../components/Text';
import type { ReaderGender } from '../../../library/user/gendered';
import { onboardingCopy } from '../onboardingCopy';

export type StepFooter = { nextLabel: string; isNextDisabled: boolean; busy: boolean };

type Props = {
  organizationId: string;
  handleRef: { current: { submit: () => unknown } | null };
  onSaved: () => void;
  onFooterChange: (footer: StepFooter) => void;
  gender: ReaderGender;
};

export function ServicesPresetStep({ handleRef, onSaved, gender }: Props) {
  handleRef.current = { submit: onSaved };
  return (
    <View>
      <Text className="font-semibold text-xl">{onboardingCopy(gender).servicesQuestion}</Text>
    </View>
  );
}
