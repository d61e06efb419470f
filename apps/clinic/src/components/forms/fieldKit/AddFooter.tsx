import type { Ability } from '@quorvelane/domain/permissions';
import { View } from 'react-native';
import { Button, type ButtonProps, ButtonText } from '#/components/Button';
import { LayerFooter } from '#/components/layers/ResponsiveLayer';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { FormError } from './FormLayer';
import { useSubmitProps } from './useSubmitProps';

type Props = {
  /** Called by the cancel button. */
  onClose: () => void;
  isEditMode?: boolean;
  /** What one must be allowed to; without it everybody may save. */
  ability?: Ability;
  testID?: string;
};

/** The end of a small form that is filled out on the way to another one; the layer must not scroll it. */
export function AddFooter({ onClose, isEditMode = false, ability, testID }: Props) {
  const submit = useSubmitProps();
  const save: ButtonProps = {
    ...submit,
    className: 'min-w-28',
    testID,
    children: <ButtonText>{isEditMode ? 'حفظ' : 'إضافة'}</ButtonText>,
  };
  return (
    <LayerFooter>
      <View className="w-full gap-2">
        <FormError />
        <View className="flex-row items-center justify-between gap-2">
          <Button variant="outline" action="secondary" isDisabled={submit.isLoading} onPress={onClose}>
            <ButtonText>إلغاء</ButtonText>
          </Button>
          {ability ? <ProtectedButton ability={ability} {...save} /> : <Button {...save} />}
        </View>
      </View>
    </LayerFooter>
  );
}
