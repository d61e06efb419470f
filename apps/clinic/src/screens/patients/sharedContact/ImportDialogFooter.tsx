/*
 * Shows the form's error above the save and cancel buttons; the save button's text follows the
 * chosen action.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';

type Props = { isNew: boolean; isAllowed: boolean };

export function ImportDialogFooter({ isNew, isAllowed }: Props) {
  // The spread must stand before `isDisabled` on the button: the later prop wins, and it joins the
  // form's own state with the missing permission.
  const submit = useSubmitProps();
  return (
    <View className="w-full gap-2">
      <FormError />
      <FormButtons
        save={
          <Button testID="contact-import-save" {...submit} isDisabled={submit.isDisabled || !isAllowed}>
            <ButtonText>{isNew ? 'استيراد كمريض جديد' : 'دمج مع المريض المحدّد'}</ButtonText>
          </Button>
        }
        beside={<CancelButton isDisabled={submit.isLoading} />}
      />
    </View>
  );
}
