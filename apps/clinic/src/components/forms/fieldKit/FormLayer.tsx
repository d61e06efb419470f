import type { FormApi } from 'final-form';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { type ReactNode, type RefObject, useImperativeHandle, useRef, useState } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Checkbox } from '#/components/Checkbox';
import { ResponsiveLayer, type ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { useOpenState } from '#/components/layers/useOpenState';
import { NoticeBox } from '#/components/NoticeBox';
import { canLeaveForm } from '../canLeaveForm';
import { FormButtons } from '../FormButtons';
import { useAskBeforeUnload } from '../useAskBeforeUnload';
import { EnhancedForm, type FormOptions, type FormValues } from './EnhancedForm';
import { hasEntries } from './fillIn';
import { useSubmitProps } from './useSubmitProps';

type FormRef = RefObject<FormApi<FormValues> | null>;
type WrapperProps = FormOptions & { formRef: FormRef; opening: number };

const LayerForm = ({ formRef, opening, children, ...options }: WrapperProps & { children: ReactNode }) => (
  <EnhancedForm key={opening} {...options}>
    <KeepForm formRef={formRef} />
    {children}
  </EnhancedForm>
);

function KeepForm({ formRef }: { formRef: FormRef }) {
  const form = useForm();
  useImperativeHandle(formRef, () => form, [form]);
  useAskBeforeUnload(() => hasEntries(form));
  return null;
}

type FormLayerProps = Omit<ResponsiveLayerProps<FormOptions>, 'wrapper'> & {
  /** The layer may close during saving, whose result is told elsewhere. */
  canCloseWhileSaving?: boolean;
};

/**
 * A layer whose whole content is one form. It asks before it closes with unsaved input.
 *
 *     <FormLayer title="إضافة وسم" trigger={open} wrapperProps={{ initialValues, onSubmit }} footer={<Footer />}>
 *       <TextField<LabelFormValues> name="label" label="الاسم" validate={required} />
 *     </FormLayer>
 */
export function FormLayer({ wrapperProps, canCloseWhileSaving = false, ...props }: FormLayerProps) {
  const formRef: FormRef = useRef(null);
  const { isOpen, open, close } = useOpenState(props);
  // Counts the openings, as the form's key: a layer that is reopened during its closing animation must begin empty.
  const [{ opening, wasOpen }, setOpening] = useState({ opening: 0, wasOpen: isOpen });
  if (isOpen !== wasOpen) setOpening({ opening: isOpen ? opening + 1 : opening, wasOpen: isOpen });
  return (
    <ResponsiveLayer<WrapperProps>
      canClose={() => {
        const form = formRef.current;
        const isSubmitting = form?.getState().submitting;
        if (isSubmitting && canCloseWhileSaving) return true;
        return canLeaveForm({ isSubmitting, isDirty: form !== null && hasEntries(form) });
      }}
      {...props}
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      wrapper={LayerForm}
      wrapperProps={{ ...(wrapperProps as FormOptions), formRef, opening }}
    />
  );
}

/** The error with which saving the form has failed, or another one of the whole form. */
export function FormError({ error }: { error?: string | null }) {
  const { submitError, dirtySinceLastSubmit } = useFormState({
    subscription: { submitError: true, dirtySinceLastSubmit: true },
  });
  const text = error ?? (dirtySinceLastSubmit ? undefined : submitError);
  if (typeof text !== 'string') return null;
  return (
    <NoticeBox role="alert" testID="form-error" tone="error" icon={CircleAlert}>
      {text}
    </NoticeBox>
  );
}

type FooterProps = {
  /** Called after a successful save. */
  onClose?: () => void;
  onDelete?: () => void;
  onClear?: () => void;
  checkbox?: { label: string; checked: boolean; onToggle: (isChecked: boolean) => void };
};

/** The footer of a form layer: deleting and resetting at its start, the save button at its end. */
export function Footer({ onClose, onDelete, onClear, checkbox }: FooterProps) {
  const submit = useSubmitProps(onClose);
  return (
    <View className="w-full gap-2">
      <FormError />
      <FormButtons
        save={
          <Button className="min-w-28" testID="form-save" {...submit}>
            <ButtonText>حفظ</ButtonText>
          </Button>
        }
      >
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
        {checkbox && (
          <Checkbox
            label={checkbox.label}
            isChecked={checkbox.checked}
            onChange={checkbox.onToggle}
            className="min-w-0 shrink"
          />
        )}
      </FormButtons>
    </View>
  );
}
