import { View } from 'react-native';
import { Button, ButtonText } from '../../Button';
import { LayerFooter } from '../../layers/ResponsiveLayer';
import { FormError } from './FormLayer';
import { useSubmitProps } from './useSubmitProps';

type Props = {
  /** Called by the cancel button. */
  onClose: () => void;
  isEditMode?: boolean;
  testID?: string;
};

/** The end of a small form that is filled out on the way to another one; the layer must not scroll it. */
export function AddFooter({ onClose, isEditMode = false, testID }: Props) {
  const submit = useSubmitProps();
  return (
    <LayerFooter>
      <View className="w-full gap-2">
        <FormError />
        <View className="flex-row items-center justify-between gap-2">
          <Button variant="outline" action="secondary" isDisabled={submit.isLoading} onPress={onClose}>
            <ButtonText>إلغاء</ButtonText>
          </Button>
          <Button className="min-w-28" testID={testID} {...submit}>
            <ButtonText>{isEditMode ? 'حفظ' : 'إضافة'}</ButtonText>
          </Button>
        </View>
      </View>
    </LayerFooter>
  );
}
