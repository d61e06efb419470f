/*
 * Draws the name field and the row of buttons for editing a category, without holding the values
 * or saving them itself. The save button gets its behaviour from `useSubmitProps`, while the
 * delete button only passes the press on to `onDelete`, so whatever has to be asked or removed is
 * up to the caller. Cancelling and deleting are both disabled while a save is running.
 */
import type { RefObject } from 'react';
import { type TextInput, View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { LayerFooter } from '#/components/layers/ResponsiveLayer';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { CategoryNameField } from '#/records/services/form/fillOutCategoryForm';

type Props = { initialFocusRef: RefObject<TextInput | null>; onDelete: () => void };

export function EditCategoryForm({ initialFocusRef, onDelete }: Props) {
  // Spread into the save button and read again for `isLoading`, so that all three buttons follow
  // the same submission.
  const submit = useSubmitProps();
  return (
    <>
      <CategoryNameField label="اسم الفئة" initialFocusRef={initialFocusRef} />
      <LayerFooter>
        <View className="w-full gap-2">
          <FormError />
          <FormButtons
            save={
              <Button className="min-w-28" {...submit} testID="save-category">
                <ButtonText>حفظ</ButtonText>
              </Button>
            }
            beside={<CancelButton isDisabled={submit.isLoading} />}
          >
            <ProtectedButton
              ability={{ on: 'treatment_types', action: 'delete' }}
              variant="link"
              action="negative"
              isDisabled={submit.isLoading}
              onPress={onDelete}
              testID="delete-category"
            >
              <ButtonText>حذف</ButtonText>
            </ProtectedButton>
          </FormButtons>
        </View>
      </LayerFooter>
    </>
  );
}
