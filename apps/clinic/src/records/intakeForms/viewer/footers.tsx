import Trash from 'lucide-react-native/icons/trash-2';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useLeaveForm } from '#/components/forms/fieldKit/useLeaveForm';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { IconButton } from '#/components/IconButton';
import { useIsMobile } from '#/components/viewport';

/** Less padding on phones, where several buttons must fit into a row. */
export const FOOTER_BUTTON = 'px-3 md:px-4';

const DeleteButton = ({ onPress }: { onPress: () => void }) =>
  useIsMobile() ? (
    <IconButton icon={Trash} label="حذف" iconClassName="text-error-600" onPress={onPress} testID="delete-filled-form" />
  ) : (
    <Button variant="link" action="negative" onPress={onPress} testID="delete-filled-form">
      <ButtonIcon as={Trash} />
      <ButtonText>حذف</ButtonText>
    </Button>
  );

type SubmitFooterProps = {
  submitLabel: string;
  /** Further buttons, beside the one that deletes. */
  extraActions?: ReactNode;
  onDelete?: () => void;
};

/** The footer of a form that is being filled in. */
export function SubmitFooter({ submitLabel, extraActions, onDelete }: SubmitFooterProps) {
  const submit = useSubmitProps();
  return (
    <View className="w-full gap-2">
      <FormError />
      <FormButtons
        // With large letters, the buttons at the row's start get a line of their own.
        className="flex-wrap-reverse"
        save={
          // Never disabled: a press leads to the next answer that can't be stored.
          <Button className={FOOTER_BUTTON} testID="form-save" {...submit} isDisabled={false}>
            <ButtonText>{submitLabel}</ButtonText>
          </Button>
        }
        beside={<CancelButton className={FOOTER_BUTTON} isDisabled={submit.isLoading} />}
      >
        {onDelete && <DeleteButton onPress={onDelete} />}
        {extraActions}
      </FormButtons>
    </View>
  );
}

type ReadOnlyFooterProps = { onClose: () => void; onDelete?: () => void };

/** The footer of a form that can only be read. */
export const ReadOnlyFooter = ({ onClose, onDelete }: ReadOnlyFooterProps) => (
  <View className="w-full flex-row items-center justify-between gap-2">
    {onDelete ? <DeleteButton onPress={onDelete} /> : <View />}
    <Button variant="outline" action="secondary" onPress={useLeaveForm(onClose)} testID="close-filled-form">
      <ButtonText>إغلاق</ButtonText>
    </Button>
  </View>
);
