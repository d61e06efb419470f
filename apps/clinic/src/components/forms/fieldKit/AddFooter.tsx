import type { Ability } from '@quorvelane/domain/permissions';
import { View } from 'react-native';
import { Button, type ButtonProps, ButtonText } from '#/components/Button';
import { LayerFooter } from '#/components/layers/ResponsiveLayer';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { CancelButton, FormButtons } from '../FormButtons';
import { FormError } from './FormLayer';
import { useSubmitProps } from './useSubmitProps';

type Props = {
  isEditMode?: boolean;
  /** The right that saving needs; without it, everybody may save. */
  ability?: Ability;
  testID?: string;
};

/** The footer of a small form that adds something from within another form; the layer must not scroll it. */
export function AddFooter({ isEditMode = false, ability, testID }: Props) {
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
        <FormButtons
          save={ability ? <ProtectedButton ability={ability} {...save} /> : <Button {...save} />}
          beside={<CancelButton isDisabled={submit.isLoading} />}
        />
      </View>
    </LayerFooter>
  );
}
