import { ScrollView, View } from 'react-native';
import { ButtonIcon, ButtonText } from '../../../components/Button';
import { ProtectedButton } from '../../../components/permissions/ProtectedButton';
import { useIsTouch } from '../../../components/viewport';
import { mergeClasses } from '../../../utils/mergeClasses';
import type { TreatmentAction } from './useTreatmentActions';

type Props = { actions: readonly TreatmentAction[]; className?: string };

/** All that one can do with a treatment, in a row that is pushed sideways where it is too long. */
export const TreatmentHeaderActions = ({ actions, className }: Props) => (
  <ScrollView
    horizontal
    testID="treatment-header-actions"
    showsHorizontalScrollIndicator={!useIsTouch()}
    keyboardShouldPersistTaps="handled"
    className="grow-0"
    contentContainerClassName={mergeClasses('flex-row gap-2', className)}
  >
    {actions.map(({ id, label, icon, iconWrapperClassName, actionType, ability, onPress }) => (
      <ProtectedButton
        key={id}
        ability={ability}
        size="sm"
        variant="outline"
        action={actionType}
        testID={`treatment-action-${id}`}
        onPress={onPress}
      >
        <View className={iconWrapperClassName}>
          <ButtonIcon as={icon} />
        </View>
        <ButtonText>{label}</ButtonText>
      </ProtectedButton>
    ))}
  </ScrollView>
);
