import CircleAlert from 'lucide-react-native/icons/circle-alert';
import type { ComponentType, ReactNode } from 'react';
import { useFormState } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonText } from '../../Button';
import { Checkbox } from '../../Checkbox';
import { Icon } from '../../Icon';
import { ResponsiveLayer, type ResponsiveLayerProps } from '../../layers/ResponsiveLayer';
import { Text } from '../../Text';
import { EnhancedForm, type FormOptions } from './EnhancedForm';
import { useSubmitProps } from './useSubmitProps';

type Wrapper = ComponentType<FormOptions & { children: ReactNode }>;

/**
 * A layer whose whole content is one form.
 *
 *     <FormLayer title="إضافة وسم" trigger={open} wrapperProps={{ initialValues, onSubmit }} footer={<Footer />}>
 *       <TextField name="label" label="الاسم" validate={required} />
 *     </FormLayer>
 */
export const FormLayer = (props: Omit<ResponsiveLayerProps<FormOptions>, 'wrapper'>) => (
  <ResponsiveLayer<FormOptions> {...props} wrapper={EnhancedForm as Wrapper} />
);

/** Why the whole form was not saved. */
export function FormError() {
  const { submitError, dirtySinceLastSubmit } = useFormState({
    subscription: { submitError: true, dirtySinceLastSubmit: true },
  });
  if (typeof submitError !== 'string' || dirtySinceLastSubmit) return null;
  return (
    <View role="alert" testID="form-error" className="w-full flex-row items-center gap-2 rounded-md bg-error-100 p-3">
      <Icon as={CircleAlert} className="size-5 text-error-700" />
      <Text className="flex-1 text-error-800 text-sm">{submitError}</Text>
    </View>
  );
}

type FooterProps = {
  /** Called after a successful save. */
  onClose?: () => void;
  onDelete?: () => void;
  onClear?: () => void;
  checkbox?: { label: string; checked: boolean; onToggle: (isChecked: boolean) => void };
};

/** The end of a form layer: what can be deleted or reset at its start, the save button at its end. */
export function Footer({ onClose, onDelete, onClear, checkbox }: FooterProps) {
  const submit = useSubmitProps(onClose);
  return (
    <View className="w-full gap-2">
      <FormError />
      <View className="flex-row items-center gap-2">
        {onDelete && (
          <Button variant="link" action="negative" onPress={onDelete}>
            <ButtonText>حذف</ButtonText>
          </Button>
        )}
        {onClear && (
          <Button variant="outline" action="secondary" onPress={onClear}>
            <ButtonText>إعادة تعيين</ButtonText>
          </Button>
        )}
        {checkbox && <Checkbox label={checkbox.label} isChecked={checkbox.checked} onChange={checkbox.onToggle} />}
        <View className="flex-1" />
        <Button className="min-w-28" testID="form-save" {...submit}>
          <ButtonText>حفظ</ButtonText>
        </Button>
      </View>
    </View>
  );
}
