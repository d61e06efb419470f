import Trash from 'lucide-react-native/icons/trash-2';
import type { RefObject } from 'react';
import { type TextInput, View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { LayerFooter } from '#/components/layers/ResponsiveLayer';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { CategoryNameField } from '#/records/services/form/fillOutCategoryForm';

type Props = { initialFocusRef: RefObject<TextInput | null>; onClose: () => void; onDelete: () => void };

export function EditCategoryForm({ initialFocusRef, onClose, onDelete }: Props) {
  const submit = useSubmitProps();
  return (
    <>
      <CategoryNameField label="اسم الفئة" initialFocusRef={initialFocusRef} />
      <LayerFooter>
        <View className="w-full gap-2">
          <FormError />
          <View className="flex-row items-center gap-2">
            <ProtectedButton
              ability={{ on: 'treatment_types', action: 'delete' }}
              variant="outline"
              action="negative"
              isDisabled={submit.isLoading}
              onPress={onDelete}
              testID="delete-category"
            >
              <ButtonIcon as={Trash} />
              <ButtonText>حذف</ButtonText>
            </ProtectedButton>
            <View className="flex-1" />
            <Button variant="outline" action="secondary" isDisabled={submit.isLoading} onPress={onClose}>
              <ButtonText>إلغاء</ButtonText>
            </Button>
            <Button {...submit} testID="save-category">
              <ButtonText>حفظ</ButtonText>
            </Button>
          </View>
        </View>
      </LayerFooter>
    </>
  );
}
